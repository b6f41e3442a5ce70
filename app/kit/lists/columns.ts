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

  constructor(count: number, gap: number) {
    this.count = count
    this.gap = gap
  }

  /** Answers whether that is news. */
  measure(key: RowKey, height: number) {
    const item = this.items.get(key)
    if (item?.height === height) return false
    this.items.set(key, { ...item, height })
    return true
  }

  /** The spots of the items up to the first that hasn't been measured, and where each column ends. */
  arrange(keys: readonly RowKey[]) {
    const spots: Spot[] = []
    const ends = Array<number>(this.count).fill(0)
    for (const key of keys) {
      const item = this.items.get(key)
      if (!item) break
      const column = (item.column ??= ends.indexOf(Math.min(...ends)))
      spots.push({ column, top: ends[column]!, height: item.height })
      ends[column]! += item.height + this.gap
    }
    return { spots, ends }
  }
}
