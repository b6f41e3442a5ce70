import type { Disposable } from '#app/base/lifetime.ts'
import { liveQuery, type Live } from '#app/store/live-query.ts'
import type { Row } from '#app/store/row.ts'
import { MoreRows } from './more-rows.ts'

interface RowQuery<T> {
  collection: { name: string; getMany(ids: readonly number[]): Promise<(T | undefined)[]> }
  /** What else decides on them. */
  besides?: readonly { name: string }[]
  ids(): Promise<number[]>
}

const portion = 40

/** The rows of a query that may find thousands, as far as the reader has come. They follow every change. */
export class QueryRows<T extends Row> extends MoreRows implements Disposable {
  rows: readonly T[] = []
  private ids: readonly number[] = []
  private length = 0
  private live?: Live
  private isOpen = false
  private readonly query: RowQuery<T>

  constructor(query: RowQuery<T>) {
    super(async () => {
      this.length += portion
      await (this.isOpen ? this.show(this.ids) : this.open())
      return this.ids.length > this.length
    })
    this.query = query
    void this.load()
  }

  /** For the list, as long as there is something to wait for: a few rows don't need to be told where they end. */
  get rest(): MoreRows | undefined {
    return this.state === 'ended' ? undefined : this
  }

  dispose() {
    this.live?.()
  }

  private async open() {
    this.live?.()
    const { collection, besides = [] } = this.query
    this.live = liveQuery([collection, ...besides], () => this.query.ids(), (ids) => this.show(ids))
    await this.live.shown
    this.isOpen = true
  }

  /** Reads only rows that weren't there before: the others are live. */
  private async show(ids: readonly number[]) {
    this.ids = ids
    const near = ids.slice(0, this.length)
    const known = new Map(this.rows.map((row) => [row.localId, row]))
    const missing = near.filter((id) => !known.has(id))
    const read = missing.length ? await this.query.collection.getMany(missing) : []
    if (ids !== this.ids) return
    for (const row of read) if (row) known.set(row.localId, row)
    this.rows = near.flatMap((id) => known.get(id) ?? [])
    if (this.state === 'ended' && ids.length > this.length) this.state = 'waiting'
  }
}
