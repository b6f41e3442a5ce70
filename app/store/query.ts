import { decode } from './codec.ts'
import type { Collection } from './collection.ts'
import { and, ColumnTests, type Condition, type Tests } from './condition.ts'
import { connection } from './connection.ts'
import type { SqlValue } from './engine.ts'
import { liveQuery, type Live } from './live-query.ts'
import type { Row } from './row.ts'

export type Selection =
  | { rows: true }
  | { columns: string[] }
  | { total: 'count' | 'sum' | 'min' | 'max'; of: string; by?: string; length?: number }
  | { amountsIn: string; latest: string }
  | { counts: Condition[] }

/** A question as it travels to the database; it holds no SQL. */
export interface QueryData {
  collection: string
  where: Condition[]
  /** `date`, or `-date` for the highest first. */
  sort: string[]
  distinct?: string
  offset?: number
  limit?: number
}

/** A list counts by its elements. */
type GroupOf<V> = V extends readonly (infer Element)[] ? Element : V

/** What the elements with the same beginning come to. */
export interface Amount<Latest> {
  /** All parts but the last. */
  key: unknown[]
  count: number
  sum: number
  latest: Latest
}

export type Where<T, K extends keyof T> = { readonly [P in K]?: T[P] } | ((row: Tests<T, K>) => Condition)

/** Every step answers a new query; the last one (`find`, `count`, …) asks it. */
export class Query<T extends Row, K extends string & keyof T> {
  readonly collection: Collection<T, K>
  readonly data: QueryData

  constructor(collection: Collection<T, K>, data: QueryData) {
    this.collection = collection
    this.data = data
  }

  /** All conditions must hold; an object asks for equal values. */
  where(...conditions: Where<T, K>[]) {
    return this.with({ where: [...this.data.where, ...conditions.flatMap((where) => this.read(where))] })
  }

  /** `sort('-date', 'createdAt')`: the latest date first, and within it the earliest creation. */
  sort(...keys: (K | 'localId' | `-${K | 'localId'}`)[]) {
    return this.with({ sort: [...this.data.sort, ...keys] })
  }

  /** One row for each value of the column. */
  distinct(column: K) {
    return this.with({ distinct: column })
  }

  offset(offset: number) {
    return this.with({ offset })
  }

  limit(limit: number) {
    return this.with({ limit })
  }

  find(): Promise<T[]> {
    return connection().findRows(this.collection, this.shown)
  }

  async first(): Promise<T | undefined> {
    return (await this.limit(1).find())[0]
  }

  async ids(): Promise<number[]> {
    return (await this.ask({ columns: ['localId'] })).map(([id]) => id as number)
  }

  /** One column alone. */
  async values<C extends K>(column: C): Promise<T[C][]> {
    return (await this.pick(column)).map((row) => row[column])
  }

  /** Some columns as plain objects, which costs far less than whole rows with their texts. */
  async pick<C extends K | 'localId'>(...names: C[]): Promise<Pick<T, C>[]> {
    return this.readPicked(names, await this.ask({ columns: names }))
  }

  /** The answer's columns by their names. */
  readPicked<C extends K | 'localId'>(names: readonly C[], rows: readonly SqlValue[][]) {
    const columns = names.map((name) => this.collection.column(name))
    return rows.map(
      (row) => Object.fromEntries(columns.map(({ name, kind }, i) => [name, decode(kind, row[i]!)])) as Pick<T, C>,
    )
  }

  async count(): Promise<number> {
    return (await this.ask({ total: 'count', of: 'localId' }))[0]![0] as number
  }

  /** How many of the rows meet each of the conditions. */
  async countEach(conditions: readonly Where<T, K>[]): Promise<number[]> {
    if (!conditions.length) return []
    const [counts] = await this.ask({ counts: conditions.map((where) => and(...this.read(where))) })
    return counts as number[]
  }

  async sum(column: K): Promise<number> {
    return (await this.ask({ total: 'sum', of: column }))[0]![0] as number
  }

  async min<C extends K>(column: C) {
    return this.extreme('min', column)
  }

  async max<C extends K>(column: C) {
    return this.extreme('max', column)
  }

  /**
   * How many rows have each value, or each element of a list; with a length, each beginning: `countBy('date', 10)`
   * counts days. A limit leaves the highest counts.
   */
  async countBy<C extends K>(column: C, length?: number) {
    return this.group<C>({ total: 'count', of: 'localId', by: column, length })
  }

  /** The sum of a column for each value of another: `sumBy('amount', 'category')`. */
  async sumBy<C extends K>(of: K, column: C, length?: number) {
    return this.group<C>({ total: 'sum', of, by: column, length })
  }

  /** Adds up a list of JSON arrays that end with a number, such as `["跑步","km",5]`, by what stands before it. */
  async amountsIn<C extends K>(list: K, latest: C): Promise<Amount<T[C] | undefined>[]> {
    const { kind } = this.collection.column(latest)
    const rows = await this.ask({ amountsIn: list, latest })
    return rows.map(([key, count, sum, latest]) => ({
      key: JSON.parse(key as string) as unknown[],
      count: count as number,
      sum: sum as number,
      latest: decode(kind, latest!) as T[C] | undefined,
    }))
  }

  /** Shows the rows now and after every change that isn't silent, until cancelled. */
  live(show: (rows: T[]) => void): Live {
    return liveQuery([this.collection], () => this.find(), show)
  }

  private async extreme<C extends K>(total: 'min' | 'max', column: C) {
    const [row] = await this.ask({ total, of: column })
    return decode(this.collection.column(column).kind, row![0]!) as T[C] | undefined
  }

  private async group<C extends K>(selection: Selection & { by?: string }) {
    const { kind } = this.collection.column(selection.by!)
    const rows = await this.ask(selection)
    const read = (value: SqlValue) => decode(kind === 'list' ? 'text' : kind, value) as GroupOf<T[C]>
    return new Map(rows.map(([value, total]) => [read(value!), total as number]))
  }

  private ask(selection: Selection): Promise<SqlValue[][]> {
    return connection().read(this.shown, selection)
  }

  private get shown(): QueryData {
    const { shown, tests } = this.collection
    return shown ? { ...this.data, where: [...this.data.where, shown(tests)] } : this.data
  }

  private with(change: Partial<QueryData>) {
    return new Query(this.collection, { ...this.data, ...change })
  }

  private read(where: Where<T, K>): Condition[] {
    if (typeof where === 'function') return [where(this.collection.tests)]
    return Object.entries(where).map(([name, value]) => new ColumnTests(this.collection.column(name)).is(value))
  }
}
