import { connection } from './connection.ts'
import { observe, type Row } from './row.ts'
import type { Store } from './store.ts'

/** What a mirror needs of its collection; the second member tells the class of the rows. */
interface Source<T> {
  name: string
  where(): { first(): Promise<T | undefined> }
}

const mirrors = new Set<{ open(): Promise<void> }>()

/** All rows of a small collection, which pages read while they draw. It follows every thread's changes. */
export class Mirror<T extends Row> {
  private collection: Source<T>
  private rows = new Map<number, T>()
  /** Whoever reads rows reads this too, and so hears of changes. */
  private state = { changes: 0 }
  private store?: Store
  private opening?: Promise<void>
  isOpen = false

  constructor(collection: Source<T>) {
    this.collection = collection
    mirrors.add(this)
  }

  /** Reads all rows, once for each connection; until then the mirror is empty. */
  open(): Promise<void> {
    if (this.store !== connection()) {
      this.store = connection()
      this.isOpen = false
      this.opening = this.fill(this.store)
    }
    return this.opening!
  }

  private async fill(store: Store) {
    this.rows = new Map()
    this.state = observe({ changes: this.state.changes + 1 })
    await store.keep(this.collection.name, this)
    this.isOpen = true
  }

  get all(): T[] {
    return this.state.changes ? [...this.rows.values()] : []
  }

  /** Finds rows by a key, or one of several, in a table that is made anew after changes. The first row wins. */
  by<K>(keysOf: (row: T) => readonly K[]): (key: K) => T | undefined {
    let table = new Map<K, T>()
    let madeAt = 0
    return (key) => {
      const { changes } = this.state
      if (madeAt !== changes) table = new Map(this.all.toReversed().flatMap((row) => keysOf(row).map((key) => [key, row])))
      madeAt = changes
      return table.get(key)
    }
  }

  /** Called by the store, and by whoever shows a new row before it is stored. */
  put(row: Row) {
    if (this.rows.get(0) === row) this.rows.delete(0)
    this.rows.set(row.localId, row as T)
    this.state.changes++
  }

  /** Called by the store. */
  remove(localId: number) {
    if (this.rows.delete(localId)) this.state.changes++
  }
}

/** Fills every mirror; the first page waits for it. */
export const openMirrors = () => Promise.all([...mirrors].map((mirror) => mirror.open()))
