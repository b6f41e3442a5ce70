import { isJsonMap } from '#app/base/json.ts'
import { debugLog } from '#app/base/log.ts'
import { typeNamed } from '#app/base/types.ts'
import type { SyncDbInterface } from '#app/data/record/sync-db-interface.ts'
import { allCollections } from '#app/store/collection.ts'
import { announcePushed } from './announce.ts'
import { mergeRows } from './merge-rows.ts'
import { readRows, stored } from './read-rows.ts'

/** Rows by the name of their collection: a list, or a single one. */
export type PushedRows = Record<string, unknown>

/** Rows that the server sends with a record it has worked on, or that another phone has changed. */
export async function receiveServerEvent(data: PushedRows) {
  for (const [table, rows] of Object.entries(data).filter(isKnown))
    announcePushed(table, await mergePushed(table, Array.isArray(rows) ? rows : [rows]))
}

/** Joins one row that a reply brought with the stored one, and answers its local id if it was written. */
export async function updateIncrementalItemState(row: SyncDbInterface): Promise<number | undefined> {
  const localIds = await mergeRows({ table: row.getSchema().name, rows: [await stored(row)], road: 'push' })
  return localIds[0]
}

export async function mergePushed(table: string, json: unknown[]) {
  return mergeRows({ table, ...(await readRows(table, json.filter(isJsonMap))), road: 'push' })
}

export function isKnown([table]: [string, unknown]) {
  const isStored = allCollections().has(table) && typeNamed(table)?.fromJson
  if (!isStored) debugLog(`The server sent rows of the unknown collection ${table}`, { tag: 'sync' })
  return Boolean(isStored)
}

