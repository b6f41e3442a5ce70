import { liveQuery, type Live } from './live-query.ts'
import type { Query } from './query.ts'
import type { Row } from './row.ts'

const firstPortion = 20
const portion = 100

/**
 * What `query.live` does, for thousands of rows: the first ones are shown at once, the others in portions behind them.
 * After a change only rows that weren't among them are read.
 */
export function liveInPortions<T extends Row, K extends string & keyof T>(
  query: Query<T, K>,
  show: (rows: T[]) => unknown,
): Live {
  const known = new Map<number, T>()
  let isCancelled = false

  async function showAll(ids: number[]) {
    const missing = ids.filter((id) => !known.has(id))
    while (missing.length && !isCancelled) {
      show(rowsBefore(missing[0]!, ids))
      const rows = await query.collection.getMany(missing.splice(0, known.size ? portion : firstPortion))
      for (const row of rows) if (row) known.set(row.localId, row)
    }
    if (!isCancelled) show(rowsOf(ids))
  }

  const rowsOf = (ids: number[]) => ids.flatMap((id) => known.get(id) ?? [])

  /** Without gaps, so that no row moves when others come. */
  const rowsBefore = (next: number, ids: number[]) => rowsOf(ids.slice(0, ids.indexOf(next)))

  const live = liveQuery([query.collection], () => query.ids(), showAll)
  function cancel() {
    isCancelled = true
    live()
  }
  return Object.assign(cancel, { shown: live.shown })
}
