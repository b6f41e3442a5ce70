import type { Condition, Test } from './condition.ts'
import type { SqlValue } from './engine.ts'
import type { QueryData, Selection } from './query.ts'
import type { Column, Schema } from './schema.ts'

export const quote = (name: string) => `"${name.replaceAll('"', '""')}"`

export const literal = (value: SqlValue) =>
  typeof value === 'string' ? `'${value.replaceAll("'", "''")}'` : String(value)

/** Derived lists live in their elements alone: nobody reads them back. */
export const isStored = ({ kind, isDerived }: Column) => !(isDerived && kind === 'list')

/** Each list column has a table of its elements. */
export const elementsTable = (schema: Schema, column: string) => quote(`${schema.name}.${column}`)

/** Elements are indexed by their beginning: some are whole texts. */
export const elementKey = (text: string) => `substr(${text}, 1, 40)`

const highest = '\u{10FFFF}'

/** An element that more rows have than this is looked up in each row, not searched for. */
export const rareElement = 3000

/** So few rows are read one by one sooner than any index is searched: SQLite takes an index for better than it is. */
const handful = 100

/** How many rows have the element; nobody counts beyond `rareElement`. */
type CountOwners = (table: string, test: string, values: SqlValue[]) => number

/** Of an element that is a JSON array, all but its last part. */
const beforeLast = "json_remove(e.element, '$[#-1]')"

interface Sql {
  text: string
  values: SqlValue[]
  /** The text itself says which rows come into question: so many at most. */
  most?: number
}

const mostOf = ({ most = Infinity }: Sql) => most

export class QuerySql {
  private schema: Schema
  private countOwners: CountOwners

  constructor(schema: Schema, countOwners: CountOwners) {
    this.schema = schema
    this.countOwners = countOwners
  }

  select(query: QueryData, selection: Selection): Sql {
    if ('counts' in selection) return this.counts(query, selection.counts)
    const where = this.condition({ and: query.where })
    const group = this.groupOf(query, selection)
    const order = this.orderOf(query, selection)
    const parts = [
      `SELECT ${this.columns(query, selection)} FROM ${quote(this.schema.name)} AS r${this.isReadByRow(where, selection) ? ' NOT INDEXED' : ''}`,
      ...this.elements(selection),
      `WHERE ${where.text}`,
      ...(group ? [`GROUP BY ${group}`] : []),
      ...(order ? [order, 'LIMIT ? OFFSET ?'] : []),
    ]
    const page = order ? [query.limit ?? -1, query.offset ?? 0] : []
    return { text: parts.join(' '), values: [...where.values, ...page] }
  }

  /** What is only counted needs no order, which an index would give. */
  private isReadByRow(where: Sql, selection: Selection) {
    return mostOf(where) < ('total' in selection && !selection.by ? 2 * rareElement : handful)
  }

  /** All in one statement. */
  private counts(query: QueryData, conditions: Condition[]): Sql {
    const counts = conditions.map((condition) =>
      this.select({ ...query, where: [...query.where, condition] }, { total: 'count', of: 'localId' }),
    )
    return { text: `SELECT ${counts.map(({ text }) => `(${text})`).join(', ')}`, values: counts.flatMap(({ values }) => values) }
  }

  /** Each element of the list that is counted makes a row of its own. */
  private elements(selection: Selection) {
    const list = 'amountsIn' in selection ? selection.amountsIn : 'total' in selection && selection.by
    if (!list || this.schema.column(list).kind !== 'list') return []
    return [`CROSS JOIN ${elementsTable(this.schema, list)} AS e ON e.owner = r."localId"`]
  }

  private columns({ distinct }: QueryData, selection: Exclude<Selection, { counts: unknown }>) {
    if ('total' in selection) return this.total(selection)
    if ('amountsIn' in selection)
      return `${beforeLast}, count(*), ifnull(sum(e.element ->> '$[#-1]'), 0), max(${this.name(selection.latest)})`
    const names = 'rows' in selection ? ['localId', ...this.schema.fields.map(({ name }) => name)] : selection.columns
    const columns = names.map((name) => this.value(name)).join(', ')
    return distinct ? `${columns}, min(r."localId")` : columns
  }

  private total({ total, of, by, length }: Extract<Selection, { total: string }>) {
    const value = total === 'sum' ? `ifnull(sum(${this.name(of)}), 0)` : `${total}(${this.name(of)})`
    return by ? `${this.beginning(by, length)}, ${value}` : value
  }

  private groupOf({ distinct }: QueryData, selection: Selection) {
    if ('amountsIn' in selection) return beforeLast
    if ('total' in selection) return selection.by && this.beginning(selection.by, selection.length)
    return distinct && this.name(distinct)
  }

  private beginning(column: string, length?: number) {
    const name = this.schema.column(column).kind === 'list' ? 'e.element' : this.name(column)
    return length === undefined ? name : `substr(${name}, 1, ${Math.trunc(length)})`
  }

  /** Totals have no order, unless only the highest are wanted. */
  private orderOf({ sort, limit }: QueryData, selection: Selection) {
    if ('rows' in selection || 'columns' in selection) return this.order(sort)
    return 'total' in selection && selection.by && limit !== undefined ? 'ORDER BY 2 DESC, 1' : undefined
  }

  /** Equal rows stand in the order of their ids, so that pages never overlap. */
  private order(sort: string[]) {
    const last = sort.at(-1)
    const keys = [...sort, last?.startsWith('-') ? '-localId' : 'localId']
    return `ORDER BY ${keys
      .map((key) => (key.startsWith('-') ? `${this.name(key.slice(1))} DESC` : this.name(key)))
      .join(', ')}`
  }

  private value(name: string) {
    const column = this.schema.column(name)
    if (isStored(column)) return this.name(name)
    return `(SELECT json_group_array(element) FROM ${elementsTable(this.schema, name)} WHERE owner = r."localId")`
  }

  private name(column: string) {
    return `r.${quote(this.schema.column(column).name)}`
  }

  /** What a `not` leaves out can't be searched for: each row is looked at instead. */
  private condition(condition: Condition, isSearch = true): Sql {
    if ('and' in condition) return this.join(condition.and, ' AND ', '1', isSearch)
    if ('or' in condition) return this.join(condition.or, ' OR ', '0', isSearch)
    if ('not' in condition) {
      const { text, values } = this.condition(condition.not, false)
      return { text: `(${text}) IS NOT TRUE`, values }
    }
    const column = this.schema.column(condition.column)
    if (column.kind === 'list') return this.elementTest(column.name, condition.test, String(condition.value), isSearch)
    return this.valueTest(column, condition.test, condition.value)
  }

  private join(conditions: Condition[], word: string, empty: string, isSearch: boolean): Sql {
    const parts = conditions.map((condition) => this.condition(condition, isSearch))
    return {
      text: parts.length ? `(${parts.map(({ text }) => text).join(word)})` : empty,
      values: parts.flatMap(({ values }) => values),
      most: word === ' AND ' ? Math.min(...parts.map(mostOf)) : parts.reduce((sum, part) => sum + mostOf(part), 0),
    }
  }

  private valueTest(column: Column, test: Test, value: SqlValue): Sql {
    const orEmpty = column.initial === null && (test === 'below' || test === 'atMost')
    const [text, ...values] = valueTests[test]!(this.name(column.name), value)
    return { text: orEmpty ? `(${text} OR ${this.name(column.name)} IS NULL)` : text, values }
  }

  private elementTest(column: string, test: Test, value: string, isSearch: boolean): Sql {
    const table = elementsTable(this.schema, column)
    const [text, ...values] = elementTests[test]!(value)
    if (test === 'isEmpty') return { text: `NOT EXISTS (SELECT 1 FROM ${table} WHERE owner = r."localId")`, values }
    const count = isSearch && test !== 'hasPart' ? this.countOwners(table, text, values) : rareElement
    if (count < rareElement)
      return { text: `r."localId" IN (SELECT owner FROM ${table} WHERE ${text})`, values, most: count }
    return { text: `EXISTS (SELECT 1 FROM ${table} WHERE owner = r."localId" AND ${text})`, values }
  }
}

type Bound = [text: string, ...values: SqlValue[]]

const valueTests: Partial<Record<Test, (column: string, value: SqlValue) => Bound>> = {
  is: (column, value) => (value === null ? [`${column} IS NULL`] : [`${column} = ?`, value]),
  isNot: (column, value) => [`${column} IS NOT ?`, value],
  isIn: (column, value) => [`${column} IN (SELECT value FROM json_each(?))`, value],
  above: (column, value) => [`${column} > ?`, value],
  atLeast: (column, value) => [`${column} >= ?`, value],
  below: (column, value) => [`${column} < ?`, value],
  atMost: (column, value) => [`${column} <= ?`, value],
  upTo: (column, value) => [`${column} <= ?`, value],
  startsWith: (column, value) => [`(${column} >= ? AND ${column} < ?)`, value, value + highest],
  contains: (column, value) => [`instr(${column}, ?) > 0`, value],
  containsAt: (column, value) => {
    const [key, text] = JSON.parse(String(value)) as [string, string]
    const found = `EXISTS (SELECT 1 FROM json_tree(${column}) WHERE key = ? AND instr(atom, ?) > 0)`
    // Few rows need to be taken apart: those that have the text anywhere.
    return [`CASE WHEN instr(${column}, ?) > 0 THEN ${found} ELSE 0 END`, JSON.stringify(text).slice(1, -1), key, text]
  },
}

const elementTests: Partial<Record<Test, (value: string) => Bound>> = {
  has: (value) => [`${elementKey('element')} = ${elementKey('?')} AND element = ?`, value, value],
  hasStart: (value) => [
    `${elementKey('element')} >= ${elementKey('?')} AND ${elementKey('element')} < ? AND instr(element, ?) = 1`,
    value,
    value + highest,
    value,
  ],
  hasPart: (value) => ['instr(element, ?) > 0', value],
  isEmpty: () => [''],
}
