import type { JsonMap, Reader } from '#app/base/json.ts'
import { debugLog } from '#app/base/log.ts'
import { SyncDbInterface } from '#app/data/record/sync-db-interface.ts'
import { DbUser } from '#app/data/user/db-user.ts'
import { updateUser } from '#app/data/user/save-user.ts'
import { collectionNamed } from '#app/store/collection.ts'
import { saveAll, type Row } from '#app/store/row.ts'
import { isKnown, mergePushed, type PushedRows } from './pushes.ts'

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
