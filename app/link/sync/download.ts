import { debugLog } from '#app/base/log.ts'
import type { SyncBatch } from '#protocol/names.ts'
import { syncTables } from '#protocol/synced-tables.ts'
import { UserProvider } from '../http/user-provider.ts'
import { announceSynced } from './announce.ts'
import { noteArrival } from './data-state.ts'
import { mergeBatch } from './merge-batch.ts'
import { positionOf, readPosition } from './positions.ts'
import { readBatches } from './upload.ts'

/** The last id of each table that is asked for; none where nothing has come yet. */
type Positions = Record<string, number | null>

/** Fetches what has changed since the last time, page after page. */
export async function downloadChanges() {
  await downloadAll()
  await noteArrival()
}

/** The next page is on its way while one is stored. */
async function downloadAll() {
  let asked: Positions | undefined = await storedPositions()
  let page = fetchPage(asked)
  while (asked) {
    const batches = await page
    const next = positionsAfter(batches, asked)
    if (next) page = fetchPage(next)
    page.catch(() => {})
    for (const batch of batches) await storeBatch(batch, asked)
    asked = next
  }
}

async function storedPositions() {
  const positions: Positions = {}
  for (const table of syncTables) positions[table] = (await readPosition(table)) ?? null
  return positions
}

async function fetchPage(positions: Positions) {
  const reply = await UserProvider.instance.syncIncrementalDb('', positions)
  const batches = await reply.shouldBindWithResponse(readBatches)
  return batches.filter(({ table }) => table in positions)
}

/** Where to go on in those tables of which the server has more. */
function positionsAfter(batches: SyncBatch[], asked: Positions): Positions | undefined {
  const isMore = (batch: SyncBatch) => hasMoved(batch, asked) && (batch.total_number ?? 0) > (batch.data?.length ?? 0)
  const next = batches.filter(isMore).map(({ table, last_id }) => [table, last_id])
  return next.length ? Object.fromEntries(next) : undefined
}

const hasMoved = ({ table, error, last_id: lastId }: SyncBatch, asked: Positions) =>
  !error && lastId !== null && lastId !== asked[table]

async function storeBatch(batch: SyncBatch, asked: Positions) {
  const { table, error, last_id: lastId } = batch
  if (error) debugLog(`The server can't give ${table}: ${error}`, { tag: 'sync' })
  const position = hasMoved(batch, asked) ? positionOf(table, lastId!) : undefined
  const localIds = await mergeBatch(batch, { position })
  if (localIds.length) announceSynced(table, localIds)
}
