import { isJsonMap, writeJson } from '#app/base/json.ts'
import { debugLog } from '#app/base/log.ts'
import { SyncDbInterface } from '#app/data/record/sync-db-interface.ts'
import { collectionNamed } from '#app/store/collection.ts'
import { valuesOf, type RowValues } from '#app/store/row-values.ts'
import type { UnreadableRow } from './set-aside.ts'

interface Reading {
  rows: RowValues[]
  unreadable: UnreadableRow[]
}

/** Rows from the server in their stored form, marked as in step with it. */
export async function readRows(table: string, jsons: readonly unknown[]): Promise<Reading> {
  const reading: Reading = { rows: [], unreadable: [] }
  for (const json of jsons) {
    try {
      reading.rows.push(await readRow(table, json))
    } catch (error) {
      debugLog(`A row of ${table} can't be read`, { error, tag: 'sync' })
      const remoteId = isJsonMap(json) && Number.isSafeInteger(json.id) ? (json.id as number) : 0
      reading.unreadable.push({ remoteId, content: writeJson(json), error: String(error) })
    }
  }
  return reading
}

export async function readRow(table: string, json: unknown): Promise<RowValues> {
  if (!isJsonMap(json)) throw new TypeError('A row is an object')
  const { type } = collectionNamed(table)
  const row = type.fromJson!(json) as SyncDbInterface
  // The reader makes up a missing uuid, which must not replace that of a stored row.
  if (!json.uuid) row.uuid = 0
  return stored(row)
}

/** The row as it is stored once it is in step with the server. */
export async function stored(row: SyncDbInterface): Promise<RowValues> {
  Object.assign(row, { isSync: true, isPermanentSync: false, syncAt: undefined })
  await row.updateIncremental()
  return valuesOf(row.getSchema(), row)
}
