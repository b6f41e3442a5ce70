/*
 * Sets up the local store for these records: the shared wire columns are enough, a uuid occurs
 * once, and remoteId and isSync are indexed.
 */
import { defineCollection } from '#app/store/collection.ts'
import type { RowType } from '#app/store/schema.ts'
import { WireRecord, wireColumns } from './wire-record.ts'

/** A day on which a period started or ended. */
export class DbMenstruationCalendar extends WireRecord {
  static readonly typeName = 'DbMenstruationCalendar'
}

export const dbMenstruationCalendars = defineCollection({
  type: DbMenstruationCalendar as RowType<DbMenstruationCalendar>,
  columns: wireColumns,
  unique: ['uuid'],
  indexes: ['remoteId', 'isSync'],
})
