import type { RowKey } from './row-keys.ts'

export interface Spot {
  column: number
  top: number
  height: number
}

/** Where the items of a waterfall lie. Each goes under the shortest column and stays there, whatever grows above it. */
export class Columns {
  readonly count: number
  readonly gap: number
  private readonly items = new Map<RowKey, { height: number; column?: number }>()
  /** As they were arranged last. */
  private keys: readonly RowKey[] = []
  private spots: readonly Spot[] = []

  constructor(count: number, gap: number) {
    this.count = count
    this.gap = gap
  }

  /** Answers whether that is news. */
  measure(key: RowKey, height: number) {
    const item = this.items.get(key)
    if (item?.height === height) return false
    this.items.set(key, { ...item, height })
    if (item) this.spots = this.spots.slice(0, Math.max(this.keys.indexOf(key), 0))
    return true
  }

  /** The spots of the items up to the first that hasn't been measured, and where each column ends. */
  arrange(keys: readonly RowKey[]) {
    const spots = this.spotsKept(keys)
    const ends = Array<number>(this.count).fill(0)
    for (const { column, top, height } of spots) ends[column] = top + height + this.gap
    for (let index = spots.length; index < keys.length; index++) {
      const item = this.items.get(keys[index]!)
      if (!item) break
      const column = (item.column ??= ends.indexOf(Math.min(...ends)))
      spots.push({ column, top: ends[column]!, height: item.height })
      ends[column]! += item.height + this.gap
    }
    this.keys = keys
    this.spots = spots
    return { spots, ends }
  }

  /** Thousands of items that nothing has moved needn't be arranged again. */
  private spotsKept(keys: readonly RowKey[]) {
    const moved = this.spots.findIndex((_, index) => keys[index] !== this.keys[index])
    return this.spots.slice(0, moved < 0 ? undefined : moved)
  }
}
