import { debugLog } from '#app/base/log.ts'
import { syncTables, type SyncBatch } from '#protocol/names.ts'
import { UserProvider } from '../http/user-provider.ts'
import { announceSynced } from './announce.ts'
import { mergeBatch } from './merge-batch.ts'
import { positionOf, readPosition } from './positions.ts'
import { readBatches } from './upload.ts'

/** Fetches what has changed since the last time, page after page. */
export async function downloadChanges() {
  for (let tables: readonly string[] = syncTables; tables.length; ) tables = await downloadPage(tables)
}

/** Answers with the tables of which the server has more. */
async function downloadPage(tables: readonly string[]) {
  const positions: Record<string, number | null> = {}
  for (const table of tables) positions[table] = (await readPosition(table)) ?? null
  const reply = await UserProvider.instance.syncIncrementalDb('', positions)
  const batches = await reply.shouldBindWithResponse(readBatches)
  const left: string[] = []
  for (const batch of batches) {
    const isMore = tables.includes(batch.table) && (await applyBatch(batch, positions[batch.table]!))
    if (isMore) left.push(batch.table)
  }
  return left
}

async function applyBatch(batch: SyncBatch, asked: number | null) {
  const { table, data, error, last_id: lastId, total_number: total } = batch
  if (error) debugLog(`The server can't give ${table}: ${error}`, { tag: 'sync' })
  const hasMoved = !error && lastId !== null && lastId !== asked
  const position = hasMoved ? positionOf(table, lastId) : undefined
  const { localIds, isSetBack } = await mergeBatch(batch, { position })
  if (localIds.length) announceSynced(table, localIds)
  return hasMoved && (isSetBack || (total ?? 0) > (data?.length ?? 0))
}
