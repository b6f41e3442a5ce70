import type { DbAppsCalendar } from '#app/data/calendar/db-apps-calendar.ts'

/** For `new DbFileInfo(sourceType, inCalendar(calendar))`: the file goes where the calendar's entries go. */
export const inCalendar = (calendar: DbAppsCalendar) => ({
  calendarId: calendar.remoteId ?? 0,
  calendarUuid: calendar.uuid,
  storageMode: calendar.getStorageModel(),
})
