/*
 * Keeps conversations apart from their messages, in a collection with the columns of `WireRecord`,
 * one row for each `uuid`.
 */
import { defineCollection } from '#app/store/collection.ts'
import type { RowType } from '#app/store/schema.ts'
import { WireRecord, wireColumns } from './wire-record.ts'

/** A conversation with the assistant. */
export class DbChatSession extends WireRecord {
  static readonly typeName = 'DbChatSession'
}

export const dbChatSessions = defineCollection({
  type: DbChatSession as RowType<DbChatSession>,
  columns: wireColumns,
  unique: ['uuid'],
  indexes: ['remoteId', 'isSync'],
})
