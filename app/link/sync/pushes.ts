import { isJsonMap, toModels, type JsonMap } from '#app/base/json.ts'
import { debugLog } from '#app/base/log.ts'
import { typeNamed } from '#app/base/types.ts'
import { DbBotProfile } from '#app/data/chat/db-bot-profile.ts'
import type { SyncDbInterface } from '#app/data/record/sync-db-interface.ts'
import { DbUser } from '#app/data/user/db-user.ts'
import { updateUser } from '#app/data/user/save-user.ts'
import { allCollections } from '#app/store/collection.ts'
import { saveAll } from '#app/store/row.ts'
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

/** Rows of any collection, such as new messages. */
export async function receiveUpdateTableResponse(data: PushedRows) {
  for (const [table, rows] of Object.entries(data).filter(isKnown)) {
    if (table === DbUser.typeName) await Promise.all(DbUser.fromJsonArray(rows).map(updateUser))
    else if (table === DbBotProfile.typeName) await saveAll(toModels(rows, DbBotProfile.fromJson))
    else await mergePushed(table, rows as JsonMap[])
  }
}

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

