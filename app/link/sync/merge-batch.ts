import { stopwatch } from '#app/base/clock.ts'
import type { SyncBatch } from '#protocol/names.ts'
import { mergeRows } from './merge-rows.ts'
import { readRows } from './read-rows.ts'
import type { Position } from './positions.ts'
import { tellUnreadable } from './sync-fault.ts'

/** Rows that are stored at a time, while what pages read and write waits: a slow phone stores two hundred in a second. */
const fewest = 40
/** A quick phone stores more at a time: as many as it can in these milliseconds. */
const patience = 50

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
  let [end, size] = [0, fewest]
  do {
    const portion = json.slice(end, end + size)
    end += portion.length
    const read = await readRows(table, portion)
    if (read.unreadable.length) tellUnreadable(read.unreadable.length)
    await storing
    const elapsed = stopwatch()
    const isLast = end === json.length
    const part = mergeRows({ table, ...read, road: 'download', position: isLast ? position : undefined }, { silent })
    storing = part.then((written) => {
      localIds.push(...written)
      size = Math.max((portion.length * patience) / elapsed(), fewest)
    })
  } while (end < json.length)
  await storing
  return localIds
}
