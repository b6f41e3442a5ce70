/*
 * Keeps chat messages in their own collection, adding only a type name to `WireRecord`; two
 * messages can't share a `uuid`.
 */
import { defineCollection } from '#app/store/collection.ts'
import type { RowType } from '#app/store/schema.ts'
import { WireRecord, wireColumns } from './wire-record.ts'

/** One message of a conversation with the assistant. */
export class DbChatLogs extends WireRecord {
  static readonly typeName = 'DbChatLogs'
}

export const dbChatLogs = defineCollection({
  type: DbChatLogs as RowType<DbChatLogs>,
  columns: wireColumns,
  unique: ['uuid'],
  indexes: ['remoteId', 'isSync'],
})
