import { now } from '#app/base/time.ts'
import { defineCollection } from '#app/store/collection.ts'
import { Row } from '#app/store/row.ts'

/** What was done in a calendar. Each file has the collection; no feature writes into it yet. */
export class DbCalendarLog extends Row {
  static readonly typeName = 'DbCalendarLog'
  createdAt = now()
  calendarId = 0
  appId = 0
  isSync = false
  selectAt = now()
  data?: string
  isDelete = false
}

export const dbCalendarLogs = defineCollection({
  type: DbCalendarLog,
  columns: {
    createdAt: 'time',
    calendarId: 'int',
    appId: 'int',
    isSync: 'bool',
    selectAt: 'time',
    data: 'text',
    isDelete: 'bool',
  },
  indexes: ['createdAt', 'calendarId', 'appId', 'isSync'],
})
