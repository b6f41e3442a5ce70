import type { JsonMap } from '#app/base/json.ts'
import type { SyncDbInterface } from '#app/data/record/sync-db-interface.ts'
import { DbMenstruation } from '#app/data/menstruation/db-menstruation.ts'
import { WireRecord } from '#app/data/synced/wire-record.ts'
import type { DbTags } from '#app/data/tag/db-tags.ts'

/** What a person sees of a row, and when it was written. */
export interface Version {
  uuid: number
  updatedAt: string
  isDelete: boolean
  word?: string
  photos: string[]
  /** Everything that all phones must agree on. */
  shared: JsonMap
}

/** Writes what a published record says, or else into the attributes; rows without any keep it beside their fields. */
export function write(row: SyncDbInterface, word: string) {
  if (isSaid(row)) say(row, word)
  else if (row instanceof WireRecord) row.wire = JSON.stringify({ ...JSON.parse(row.wire), word })
  else (row as DbTags).setAttr('word', word)
}

function say(record: DbMenstruation, word: string) {
  record.voiceRecordContext.say = word
  record.updateContext()
}

/** Each phone has its own. */
const ownKeys = ['local_id', 'error', 'is_permanent_sync']

export function read(row: SyncDbInterface): Version {
  const shared = Object.fromEntries(Object.entries(row.toJson()).filter(([key]) => !ownKeys.includes(key)))
  const { uuid, isDelete } = row
  const photos = isSaid(row) ? row.voiceRecordContext.images : []
  return { uuid, updatedAt: row.updatedAt!, isDelete, word: wordOf(row), photos, shared }
}

const isSaid = (row: SyncDbInterface): row is DbMenstruation => row instanceof DbMenstruation && row.isVoiceRecord()

function wordOf(row: SyncDbInterface): string | undefined {
  if (isSaid(row)) return row.say
  const { word } = row instanceof WireRecord ? JSON.parse(row.wire) : (row as DbTags).attrMap
  return word
}
