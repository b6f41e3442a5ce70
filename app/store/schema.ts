import { registerType, type NamedType } from '#app/base/types.ts'
import { encode } from './codec.ts'
import type { Condition } from './condition.ts'
import type { SqlValue } from './engine.ts'
import type { Row } from './row.ts'
import type { RowValues } from './row-values.ts'

/**
 * `time` is a `WallTime`, `json` a JSON object's text, `list` a list of texts, each of which can be searched for.
 * What two threads change in a JSON object or in a list is joined.
 */
type ColumnKind = 'int' | 'real' | 'text' | 'bool' | 'time' | 'json' | 'list'

type KindOf<V> = [V] extends [boolean]
  ? 'bool'
  : [V] extends [number]
    ? 'int' | 'real'
    : [V] extends [string]
      ? 'text' | 'time' | 'json'
      : [V] extends [readonly string[]]
        ? 'list'
        : never

export type ColumnsOf<T> = { readonly [K in keyof T]?: KindOf<NonNullable<T[K]>> }

export interface Column {
  name: string
  kind: ColumnKind
  /** Computed from the row's getter at every write, for queries; never read back into the object. */
  isDerived: boolean
  /** The stored form of the value that a new object has; a column that starts empty may hold null. */
  initial: SqlValue
}

export type RowType<T extends Row> = NamedType<T> & (new () => T) & BeforeWrite

interface BeforeWrite {
  /** Runs inside the database worker when a row is written over, or in place of, a stored one, and may change it. */
  beforeWrite?(schema: Schema, stored: RowValues | undefined, next: RowValues): RowValues
}

export interface Definition<T extends Row, K extends string> {
  type: RowType<T>
  columns: ColumnsOf<T>
  /** Columns that are getters of the class, such as search words. */
  derived?: readonly K[]
  /** A new row with a stored key takes that row's place; a key may span several columns. */
  unique?: readonly (K | readonly K[])[]
  indexes?: readonly (K | readonly K[])[]
  /** Which rows are there for whoever asks, now; procedures find all of them. */
  shown?(row: unknown): Condition
}

export class Schema<T extends Row = Row> {
  readonly name: string
  readonly type: RowType<T>
  readonly unique: string[][]
  readonly indexes: string[][]
  readonly shown?: (row: unknown) => Condition
  private definition: Definition<T, string>
  private described?: { columns: Column[]; fields: Column[] }

  constructor(definition: Definition<T, string>) {
    this.definition = definition
    this.type = registerType(definition.type)
    this.name = definition.type.typeName
    this.unique = (definition.unique ?? []).map((key) => [key].flat())
    this.shown = definition.shown
    this.indexes = (definition.indexes ?? []).map((key) => [key].flat())
  }

  get columns() {
    return this.describe().columns
  }

  /** The columns that a row object holds, in the order of its stored values. */
  get fields() {
    return this.describe().fields
  }

  column(name: string): Column {
    const column = name === 'localId' ? idColumn : this.columns.find((column) => column.name === name)
    if (!column) throw new Error(`${this.name} has no column ${name}`)
    return column
  }

  valueIn(values: RowValues, name: string) {
    return values[this.fields.findIndex((column) => column.name === name) + 1]!
  }

  /** Waits for the first use: a class may need values that its module sets after the definition. */
  private describe() {
    if (this.described) return this.described
    const fresh = new this.type() as unknown as Record<string, unknown>
    const columns = Object.entries(this.definition.columns).map(([name, kind]): Column => {
      const isDerived = this.definition.derived?.includes(name) ?? false
      const column = { name, kind: kind as ColumnKind, isDerived, initial: null }
      return isDerived ? column : { ...column, initial: encode(column, fresh[name]) }
    })
    return (this.described = { columns, fields: columns.filter((column) => !column.isDerived) })
  }
}

const idColumn: Column = { name: 'localId', kind: 'int', isDerived: false, initial: 0 }
