/*
 * Gives a procedure direct reads and writes on the database, and records for each collection which
 * ids were put or removed. `put` turns an object into a write; `write` then decides on which
 * stored row it lands, removes others that hold its unique keys, and settles each column against
 * what is stored. `add` goes past all of these lookups.
 */
import { add } from '#app/base/time.ts'
import { collectionNamed, collectionOf, type Collection } from './collection.ts'
import type { Database } from './database.ts'
import type { SqlValue } from './engine.ts'
import { merge } from './merge.ts'
import type { Query } from './query.ts'
import { memoryOf, type Row, type WriteRules } from './row.ts'
import { createRow, valuesOf, writeOf, type RowValues, type RowWrite } from './row-values.ts'
import type { Column, Schema } from './schema.ts'

type Wrote = 'put' | 'removed'

/** The row was taken out of the file while an object of it was changed. */
export class RowIsGone extends Error {
  override name = 'RowIsGone'
}

/** What a procedure may do. Everything is immediate, and nothing remains if the procedure fails. */
export class Transaction {
  /**
   * Keeps the last outcome for each id: a row that is put and then removed stands here as removed.
   */
  readonly wrote = new Map<string, Map<number, Wrote>>()
  private database: Database

  constructor(database: Database) {
    this.database = database
  }

  /** Of the whole file, in bytes. */
  get fileSize() {
    return this.database.size
  }

  find<T extends Row, K extends string & keyof T>(query: Query<T, K>): T[] {
    return this.database.read(query.data, { rows: true }).map((values) => createRow(query.collection, values))
  }

  first<T extends Row, K extends string & keyof T>(query: Query<T, K>): T | undefined {
    return this.find(query.limit(1))[0]
  }

  /** Some columns as plain objects, which costs far less than whole rows. */
  pick<T extends Row, K extends string & keyof T, C extends K | 'localId'>(query: Query<T, K>, ...names: C[]): Pick<T, C>[] {
    return query.readPicked(names, this.database.read(query.data, { columns: names }))
  }

  count<T extends Row, K extends string & keyof T>(query: Query<T, K>) {
    return this.database.read(query.data, { total: 'count', of: 'localId' })[0]![0] as number
  }

  get<T extends Row, K extends string & keyof T>(collection: Collection<T, K>, localId: number): T | undefined {
    const values = this.database.row(collection, localId)
    return values && createRow(collection, values)
  }

  /**
   * Reads the row back after writing, because merging can store other values than the object has.
   * The object's id may change as well, when a stored row already holds its unique key.
   */
  put(row: Row, rules: WriteRules = {}): number {
    const schema = collectionOf(row)
    row.localId = this.write(writeOf(schema, row, valuesOf(schema, row), rules))
    memoryOf(row).stored = this.database.row(schema, row.localId)
    return row.localId
  }

  /** Stores a row that is known to be new: nothing is looked up. */
  add(collection: Pick<Schema, 'name'>, [, ...fields]: RowValues): number {
    // The id in the given values is ignored and a fresh one is taken. The caller must know that no
    // stored row holds the same unique keys, as `rivals` is not asked.
    const schema = collectionNamed(collection.name)
    const localId = this.database.takeIds(1)
    this.database.rows.put(schema, undefined, [localId, ...fields])
    this.note(schema, localId, 'put')
    return localId
  }

  remove(collection: Pick<Schema, 'name'>, localIds: readonly number[]) {
    const schema = collectionNamed(collection.name)
    for (const localId of localIds) this.removeRow(schema, localId)
  }

  write(write: RowWrite): number {
    const schema = collectionNamed(write.collection)
    // Leaving out a row that isn't stored is no error; its id is returned all the same.
    if (write.isGone) return this.leaveOut(schema, write.localId)
    // A known row without changed values is neither written nor noted, and whether it still exists
    // is not checked.
    if (!write.isNew && Object.keys(write.values).length === 0) return write.localId
    const rivals = this.rivals(schema, write)
    // A new row takes over the first stored row with one of its unique keys. Sent as 12 while 5
    // and 9 hold its keys, it lands on 5, and 9 is removed. A known row keeps its id, and all its
    // rivals are removed.
    const localId = write.isNew ? (rivals.shift() ?? this.unusedId(schema, write.localId)) : write.localId
    for (const rival of rivals) this.removeRow(schema, rival)
    const stored = this.database.row(schema, localId)
    if (!stored && !write.isNew) throw new RowIsGone(`${schema.name} ${localId}`)
    // If the guard column has changed in the file since the writer saw it, the columns under guard
    // keep their stored values, while the others are still written.
    const isGuarded = stored && this.isOutdated(schema, write, stored)
    // Row values begin with the local id, so the field at `index` is found at `index + 1`.
    const next = schema.fields.map((column, index) =>
      isGuarded && write.guard!.columns.includes(column.name)
        ? stored[index + 1]!
        : nextValue(column, write, stored?.[index + 1]),
    )
    const values: RowValues = [localId, ...next]
    this.database.rows.put(schema, stored, schema.type.beforeWrite?.(schema, stored, values) ?? values)
    this.note(schema, localId, 'put')
    return localId
  }

  private isOutdated(schema: Schema, { guard, bases, isNew }: RowWrite, stored: RowValues) {
    return !isNew && guard !== undefined && bases[guard.by] !== schema.valueIn(stored, guard.by)
  }

  /** Stored rows, other than the written one, that hold one of its unique keys. */
  private rivals(schema: Schema, { values, localId, isNew }: RowWrite) {
    // Only a key with a column among the written values can meet a new rival.
    const keys = schema.unique.filter((key) => key.some((name) => name in values))
    const found = keys.flatMap((key) => this.database.rows.withKey(schema, key, this.keyValues(schema, key, values, localId)))
    // One row may hold two of the keys, so its id is taken once.
    return [...new Set(found)].filter((id) => isNew || id !== localId)
  }

  private keyValues(schema: Schema, key: string[], values: RowWrite['values'], localId: number) {
    // A key that is written only in part is completed from the stored row: if `calendar` becomes 2
    // on a row with `uuid` 7, the key looked for is [2, 7].
    const stored = key.every((name) => name in values) ? undefined : this.database.row(schema, localId)
    return key.map((name) => values[name] ?? (stored && schema.valueIn(stored, name)) ?? null)
  }

  /** A new row never lands on another one, wherever its id comes from. */
  private unusedId(schema: Schema, localId: number) {
    // An id of 0 or less, or one in use, is exchanged until a free one is found.
    while (localId <= 0 || this.database.row(schema, localId)) localId = this.database.takeIds(1)
    return localId
  }

  private leaveOut(schema: Schema, localId: number) {
    if (this.database.row(schema, localId)) this.removeRow(schema, localId)
    return localId
  }

  private removeRow(schema: Schema, localId: number) {
    this.database.rows.remove(schema, localId)
    this.note(schema, localId, 'removed')
  }

  private note({ name }: Schema, localId: number, wrote: Wrote) {
    if (!this.wrote.has(name)) this.wrote.set(name, new Map())
    this.wrote.get(name)!.set(localId, wrote)
  }
}

function nextValue({ name, kind, initial }: Column, write: RowWrite, stored: SqlValue = initial): SqlValue {
  // Without a stored row, `stored` is the column's initial value, so a column missing from the
  // write starts with that.
  if (!(name in write.values)) return stored
  const value = write.values[name]!
  // For the columns in `keep`, an empty, zero or null value doesn't replace the stored one.
  if (!value && write.keep?.includes(name)) return stored
  if (write.later?.includes(name) && stored !== null) return laterTime(write, String(value), String(stored))
  // Merging needs the value that the writer started from; without a base the written value simply
  // wins.
  return name in write.bases ? merge(kind, { known: [write.bases[name]!], ours: value, theirs: stored }) : value
}

/** An edit with a clock that is behind still comes out later than many changes that yield. */
function laterTime({ isNew, values, marks = [], yields }: RowWrite, time: string, stored: string) {
  // A change of nothing but `marks` is no edit and leaves the stored time as it is.
  const isEdit = isNew || Object.keys(values).some((name) => !marks.includes(name))
  if (!isEdit) return stored
  if (yields) return add(stored, { microseconds: 1 })
  // With 10:00:00 stored and a clock at 09:59:58, an edit gets 10:00:00.001, whereas one yielding
  // change gets only 10:00:00.000001.
  return time > stored ? time : add(stored, { milliseconds: 1 })
}
