import { isJsonMap, type JsonMap, type Reader } from '#app/base/json.ts'
import { debugLog } from '#app/base/log.ts'
import { typeNamed } from '#app/base/types.ts'
import { SyncDbInterface } from '#app/data/record/sync-db-interface.ts'
import { DbUser } from '#app/data/user/db-user.ts'
import { updateUser } from '#app/data/user/save-user.ts'
import { allCollections, collectionNamed } from '#app/store/collection.ts'
import { saveAll, type Row } from '#app/store/row.ts'
import { announcePushed } from './announce.ts'
import { mergeRows } from './merge-rows.ts'
import { readRows, stored } from './read-rows.ts'

/** Rows by the name of their collection: a list, or a single one. */
type PushedRows = Record<string, unknown>

/** Rows that the server sends with a record it has worked on, or that another phone has changed. */
export async function receiveServerEvent(data: PushedRows) {
  for (const [table, rows] of Object.entries(data).filter(isKnown))
    announcePushed(table, await mergePushed(table, Array.isArray(rows) ? rows : [rows]))
}

/** Rows of any collection, such as new messages, after the people and the posts that they are about. */
export async function receiveUpdateTableResponse(data: PushedRows) {
  // The page loads most classes with the pages that show them.
  await import('#app/data/collections.ts')
  for (const [table, rows] of Object.entries(data).filter(isKnown)) await storePushed(table, rows as JsonMap[])
}

async function storePushed(table: string, rows: JsonMap[]) {
  const { type } = collectionNamed(table)
  if (table === DbUser.typeName) await Promise.all(readEach(rows, (json) => DbUser.fromJson(json)).map(updateUser))
  else if (type.prototype instanceof SyncDbInterface) await mergePushed(table, rows)
  else await saveAll(readEach(rows, type.fromJson as Reader<Row>))
}

/** What can't be read costs no other row. */
const readEach = <T>(rows: JsonMap[], read: Reader<T>) =>
  rows.flatMap((json) => {
    try {
      return [read(json)]
    } catch (error) {
      debugLog('A pushed row can not be read', { error, tag: 'sync' })
      return []
    }
  })

/** Joins one row that a reply brought with the stored one, and answers its local id if it was written. */
export async function updateIncrementalItemState(row: SyncDbInterface): Promise<number | undefined> {
  const { localIds } = await mergeRows({ table: row.getSchema().name, rows: [await stored(row)], road: 'push' })
  return localIds[0]
}

async function mergePushed(table: string, json: unknown[]) {
  const { localIds } = await mergeRows({ table, ...(await readRows(table, json.filter(isJsonMap))), road: 'push' })
  return localIds
}

function isKnown([table]: [string, unknown]) {
  const isStored = allCollections().has(table) && typeNamed(table)?.fromJson
  if (!isStored) debugLog(`The server sent rows of the unknown collection ${table}`, { tag: 'sync' })
  return Boolean(isStored)
}

