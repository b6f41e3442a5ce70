/*
 * Polls the server for records it is still working on until each has a row in the local store.
 * What a reply brings is merged by receiveServerEvent, and then the store is counted again.
 */
import { isJsonMap, toInteger, toMap, toText } from '#app/base/json.ts'
import { debugLog } from '#app/base/log.ts'
import { isSyncTable } from '#protocol/synced-tables.ts'
import { UserProvider } from '../http/user-provider.ts'
import { UserSession } from '../session/user-session.ts'
import { uploadTable } from './own-rows.ts'
import { receiveServerEvent } from './pushes.ts'

const mostRequests = 11

/** The server is working on records: asks for them until they are here. */
export async function waitForRecords(awaited: unknown) {
  const rows = Object.entries(toMap(awaited) ?? {}).filter(([table]) => isSyncTable(table))
  try {
    // The store is looked at before each request, so nothing is asked when the rows are already
    // here.
    for (let request = 0; request < mostRequests && (await isMissing(rows)); request++) await fetchNews()
  } catch (error) {
    debugLog('Awaited records did not come', { error, tag: 'sync' })
  }
}

async function isMissing(rows: [string, unknown][]) {
  for (const [table, row] of rows) {
    const remoteId = isJsonMap(row) ? (toInteger(row.id) ?? 0) : 0
    if (!(await uploadTable(table).where({ remoteId }).count())) return true
  }
  return false
}

async function fetchNews() {
  const { networkStatus, boostrupComplated } = UserSession.instance
  // Throwing ends the whole wait at once, since the catch stands outside the loop.
  if (!networkStatus || !boostrupComplated) throw new Error('offline')
  const reply = await UserProvider.instance.waitNewMessage()
  const news = await reply.shouldBindWithResponse((payload) => payload)
  const data = toMap(news.data)
  if (toText(news.action) === 'data' && data) await receiveServerEvent(data)
}
