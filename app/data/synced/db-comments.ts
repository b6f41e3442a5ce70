/*
 * Defines the collection for comments on posts, whose fields and columns are those of
 * `WireRecord`, with `uuid` as the unique key.
 */
import { defineCollection } from '#app/store/collection.ts'
import type { RowType } from '#app/store/schema.ts'
import { WireRecord, wireColumns } from './wire-record.ts'

/** A comment on a post. */
export class DbComments extends WireRecord {
  static readonly typeName = 'DbComments'
}

export const dbComments = defineCollection({
  type: DbComments as RowType<DbComments>,
  columns: wireColumns,
  unique: ['uuid'],
  indexes: ['remoteId', 'isSync'],
})
