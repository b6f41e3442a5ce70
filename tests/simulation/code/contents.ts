import type { JsonMap } from '#app/base/json.ts'
import type { SyncDbInterface } from '#app/data/record/sync-db-interface.ts'
import { WireRecord } from '#app/data/synced/wire-record.ts'
import type { DbTags } from '#app/data/tag/db-tags.ts'

/** What a person sees of a row, and when it was written. */
export interface Version {
  uuid: number
  updatedAt: string
  isDelete: boolean
  word: string
  /** Everything that all phones must agree on. */
  shared: JsonMap
}

/** Writes into the attributes; rows without any keep it beside their other fields. */
export function write(row: SyncDbInterface, word: string) {
  if (row instanceof WireRecord) row.wire = JSON.stringify({ ...JSON.parse(row.wire), word })
  else (row as DbTags).setAttr('word', word)
}

/** Each phone has its own. */
const ownKeys = ['local_id', 'error', 'is_permanent_sync']

export function read(row: SyncDbInterface): Version {
  const { word } = row instanceof WireRecord ? JSON.parse(row.wire) : (row as DbTags).attrMap
  const shared = Object.fromEntries(Object.entries(row.toJson()).filter(([key]) => !ownKeys.includes(key)))
  return { uuid: row.uuid, updatedAt: row.updatedAt!, isDelete: row.isDelete, word, shared }
}
