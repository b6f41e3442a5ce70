import type { SyncBatch } from '#protocol/names.ts'
import { mergeRows } from './merge-rows.ts'
import { readRows } from './read-rows.ts'
import type { Position } from './positions.ts'
import { tellUnreadable } from './sync-fault.ts'

/** What pages read and write waits for one of them at most: a slow phone stores two hundred rows in a second. */
const portion = 40

interface Options {
  /** Where the batch ends in the user's changes. */
  position?: Position
  silent?: boolean
}

/** Stores a table's rows as they come down; the position goes with the last of them, when all others are stored. */
export async function mergeBatch({ table, data }: Pick<SyncBatch, 'table' | 'data'>, { position, silent }: Options) {
  const json = data ?? []
  const localIds: number[] = []
  let storing = Promise.resolve()
  for (let first = 0; first < Math.max(json.length, 1); first += portion) {
    const read = await readRows(table, json.slice(first, first + portion))
    if (read.unreadable.length) tellUnreadable(read.unreadable.length)
    await storing
    const isLast = first + portion >= json.length
    const part = mergeRows({ table, ...read, road: 'download', position: isLast ? position : undefined }, { silent })
    storing = part.then((written) => void localIds.push(...written))
  }
  await storing
  return localIds
}
