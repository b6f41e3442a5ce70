import type { Cancel } from '#app/base/lifetime.ts'
import { connection } from './connection.ts'
import type { SqlValue } from './engine.ts'
import type { Change } from './protocol.ts'

type Observe = <T extends object>(value: T) => T

let isTooLate = false

let observeValue: Observe = (value) => {
  isTooLate = true
  return value
}

/** The page sets Vue's `shallowReactive` first of all, so that it redraws when a row's field changes. */
export function setObserve(observe: Observe) {
  if (isTooLate) throw new Error('Something was observed while modules were loaded: no page would hear of its changes')
  observeValue = observe
}

export const observe: Observe = (value) => observeValue(value)

export interface SaveOptions {
  /** Wakes no watcher; live objects and mirrors are refreshed all the same. */
  silent?: boolean
  /** False stores a copy that is already in step with the server. */
  isSync?: boolean
  /** Only these columns; what else was changed in the object waits for its own save. */
  only?: readonly string[]
  /** Stored in the same transaction, such as the files of a new record. */
  besides?: readonly Row[]
  /** What the rows were written in: it goes in the same transaction. */
  drafts?: readonly Row[]
  /** Gives way to whatever others make of the same version: what is saved can be found out or put back without the user. */
  yields?: boolean
}

/** How a write meets the version that is stored by then. */
export interface WriteRules {
  /** The row is taken out of the file, if it is there. */
  isGone?: boolean
  /** Times that must come out later than the stored ones. */
  later?: readonly string[]
  /** Those times come out hardly later, whatever the clock says. */
  yields?: boolean
  /** Columns that alone are no edit: a write of nothing else leaves the `later` times as they are. */
  marks?: readonly string[]
  /** Columns in which nothing never replaces something. */
  keep?: readonly string[]
  /** Columns that stay as they are stored when another thread has changed the column `by` meanwhile. */
  guard?: { columns: readonly string[]; by: string }
}

interface Memory {
  /** The object behind the reactive one; filling it wakes nobody. */
  plain: object
  /** The values as last seen in the database; missing while the row isn't stored. */
  stored?: readonly SqlValue[]
}

const memories = new WeakMap<object, Memory>()

export const memoryOf = (row: object): Memory => {
  const memory = memories.get(row)
  if (!memory) throw new Error('This is a copy of a row, not the row')
  return memory
}

/** The base of all stored records. On the page one object stands for one stored row. */
export abstract class Row {
  /** 0 until the row is saved. */
  localId = 0

  constructor() {
    const row = observe(this)
    memories.set(row, { plain: this })
    return row
  }

  /** A new row with these values; it is stored by its first `save`. */
  static of<T extends Row>(this: new () => T, values: Partial<T>): T {
    return Object.assign(new this(), values)
  }

  /** Writes what has changed since the row was read and answers its local id. */
  async save(options: SaveOptions = {}): Promise<number> {
    const [localId] = await connection().save([this], options)
    return localId!
  }

  /** From now on this object writes to the other's row. */
  protected takeRowOf(other: Row) {
    this.localId = other.localId
    memoryOf(this).stored = memoryOf(other).stored
  }

  /** Hears of every change of this row that isn't silent. */
  watch(hear: (change: Change) => unknown): Cancel {
    const { typeName } = this.constructor as typeof Row & { typeName: string }
    return connection().watch(typeName, (change) => {
      if (change.put.includes(this.localId) || change.removed.includes(this.localId)) return hear(change)
    })
  }

  /** Runs before every save and may fill fields. */
  async prepareSave(_options: SaveOptions): Promise<WriteRules> {
    return {}
  }
}

/** Stores all of them, or none. */
export const saveAll = (rows: readonly Row[], options: SaveOptions = {}) => connection().save(rows, options)
