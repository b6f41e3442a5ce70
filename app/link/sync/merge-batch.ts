import type { SyncBatch } from '#protocol/names.ts'
import { mergeRows } from './merge-rows.ts'
import { readRows } from './read-rows.ts'
import type { Position } from './positions.ts'

/** Pages can read between two portions. */
const portion = 100

interface Options {
  /** Where the batch ends in the user's changes. */
  position?: Position
  silent?: boolean
}

/** Stores a table's rows as they come down; the position goes with the last of them. */
export async function mergeBatch({ table, data }: Pick<SyncBatch, 'table' | 'data'>, { position, silent }: Options) {
  const json = data ?? []
  const merged = { localIds: [] as number[], isSetBack: false }
  for (let first = 0; first < Math.max(json.length, 1); first += portion) {
    const isLast = first + portion >= json.length
    const read = await readRows(table, json.slice(first, first + portion))
    const part = await mergeRows({ table, ...read, road: 'download', position: isLast ? position : undefined }, { silent })
    merged.localIds.push(...part.localIds)
    merged.isSetBack ||= part.isSetBack
  }
  return merged
}
