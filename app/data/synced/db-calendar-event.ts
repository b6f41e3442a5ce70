/*
 * Gives calendar entries a collection of their own; fields and columns come from `WireRecord`,
 * `uuid` is unique, and `remoteId` and `isSync` are indexed.
 */
import { defineCollection } from '#app/store/collection.ts'
import type { RowType } from '#app/store/schema.ts'
import { WireRecord, wireColumns } from './wire-record.ts'

/** A task, countdown or birthday of a calendar. */
export class DbCalendarEvent extends WireRecord {
  static readonly typeName = 'DbCalendarEvent'
}

export const dbCalendarEvents = defineCollection({
  type: DbCalendarEvent as RowType<DbCalendarEvent>,
  columns: wireColumns,
  unique: ['uuid'],
  indexes: ['remoteId', 'isSync'],
})
