import { connection } from '#app/store/connection.ts'
import { observe, type Row } from '#app/store/row.ts'

interface Source<T> {
  name: string
  where(): { sort(key: 'localId'): { find(): Promise<T[]> } }
}

const mirrors = new Set<{ open(): Promise<void> }>()

/** All rows of a small collection, which pages read while they draw. It follows every thread's changes. */
export class Mirror<T extends Row> {
  private collection: Source<T>
  private rows = new Map<number, T>()
  /** Whoever reads rows reads this too, and so hears of changes. */
  private state = { changes: 0 }

  constructor(collection: Source<T>) {
    this.collection = collection
    mirrors.add(this)
  }

  /** Reads all rows; until then the mirror is empty. */
  async open() {
    this.rows = new Map()
    this.state = observe({ changes: this.state.changes + 1 })
    connection().keep(this.collection.name, {
      put: (row) => this.put(row as T),
      remove: (localId) => this.remove(localId),
    })
    for (const row of await this.collection.where().sort('localId').find()) this.put(row)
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

  private put(row: T) {
    this.rows.set(row.localId, row)
    this.state.changes++
  }

  private remove(localId: number) {
    this.rows.delete(localId)
    this.state.changes++
  }
}

/** Fills every mirror; the first page waits for it. */
export const openMirrors = () => Promise.all([...mirrors].map((mirror) => mirror.open()))
