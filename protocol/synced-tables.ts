/**
 * What phones keep in step with the server, in this order, and whose a row is: its calendar's, whose members share
 * it, or one user's alone.
 */
export const tableOwners = {
  DbTags: 'calendar',
  DbAppsCalendar: 'calendar',
  DbCalendarEvent: 'calendar',
  DbMenstruation: 'calendar',
  DbMenstruationCalendar: 'calendar',
  DbCalendarUserIndex: 'calendar',
  DbComments: 'user',
  DbChatSession: 'user',
  DbChatLogs: 'user',
} as const

export type SyncTable = keyof typeof tableOwners

export const syncTables = Object.keys(tableOwners) as SyncTable[]

export const isSyncTable = (name: string): name is SyncTable => Object.hasOwn(tableOwners, name)
