/*
 * Keeps a row's own table and the element tables of its lists in step. A write takes the changed
 * fields, adds what the getters of the row's type derive from them, stores the cells and then
 * replaces the elements of the lists among them. One write takes several statements and no
 * transaction is opened here, so the caller has to hold one around it.
 */
import { debugLog } from '#app/base/log.ts'
import { decode, encode } from './codec.ts'
import type { Engine, SqlValue } from './engine.ts'
import { NotYet } from './procedure.ts'
import type { RowValues } from './row-values.ts'
import type { Column, Schema } from './schema.ts'
import { elementsTable, isStored, literal, quote } from './sql.ts'

type Cell = [column: Column, value: SqlValue]

/** Reads and writes single rows, with the elements of their lists and what is derived from them. */
export class RowTables {
  private engine: Engine
  /**
   * The text of the INSERT for each schema, built at its first new row.
   */
  private insertions = new Map<Schema, string>()

  constructor(engine: Engine) {
    this.engine = engine
  }

  /**
   * The values come in the order of `RowValues`, with the id first; undefined if there is no such
   * row.
   */
  get(schema: Schema, localId: number): RowValues | undefined {
    const columns = ['localId', ...schema.fields.map(({ name }) => name)].map(quote).join(', ')
    return this.engine.all(`SELECT ${columns} FROM ${quote(schema.name)} WHERE "localId" = ?`, [localId])[0]
  }

  /**
   * Answers the ids of all rows that match. A null among the values matches nothing, as `=` never
   * holds for NULL in SQL.
   */
  withKey(schema: Schema, key: string[], values: SqlValue[]) {
    const condition = key.map((name) => `${quote(name)} = ?`).join(' AND ')
    const rows = this.engine.all(`SELECT "localId" FROM ${quote(schema.name)} WHERE ${condition}`, values)
    return rows.map(([localId]) => localId as number)
  }

  /**
   * `stored` is the row as the file has it, or undefined for a new one, which is then inserted
   * with all its fields.
   */
  put(schema: Schema, stored: RowValues | undefined, next: RowValues) {
    const fields = schema.fields.map((column, index): Cell => [column, next[index + 1]!])
    const changed = fields.filter((_, index) => !stored || stored[index + 1] !== next[index + 1])
    // Deriving comes before the first statement, so a `NotYet` leaves nothing of this row half
    // written.
    const cells = [...changed, ...derive(schema, next)]
    const localId = next[0] as number
    if (stored) this.update(schema, localId, cells)
    else this.insert(schema, localId, cells)
    for (const [{ kind, name, isDerived }, value] of cells) {
      if (kind !== 'list') continue
      const list = (decode('list', value) as string[] | undefined) ?? []
      // A field's list counts each element once: `["a","b","a"]` gives the elements a and b, while
      // the row's own column keeps all three. Derived lists keep their repetitions.
      this.putElements(elementsTable(schema, name), localId, isDerived ? list : [...new Set(list)], !stored)
    }
  }

  remove(schema: Schema, localId: number) {
    this.engine.run(`DELETE FROM ${quote(schema.name)} WHERE "localId" = ?`, [localId])
    // `columns` has the derived lists too, which `fields` lacks.
    for (const { kind, name } of schema.columns)
      if (kind === 'list') this.engine.run(`DELETE FROM ${elementsTable(schema, name)} WHERE owner = ?`, [localId])
  }

  private insert(schema: Schema, localId: number, cells: Cell[]) {
    const stored = cells.filter(([column]) => isStored(column))
    // With an initial value of 0, a 0 is handed over as null, and `ifnull` in the statement makes
    // it 0 again.
    const own = stored.map(([{ initial }, value]) => (value === initial ? null : value))
    this.engine.run(this.insertion(schema, stored), [localId, ...own])
  }

  /** A new row always has all columns. What most rows have in common needn't be handed over with each of them. */
  private insertion(schema: Schema, cells: Cell[]) {
    const known = this.insertions.get(schema)
    if (known) return known
    const names = ['localId', ...cells.map(([{ name }]) => name)].map(quote)
    const values = ['?', ...cells.map(([{ initial }]) => (initial === null ? '?' : `ifnull(?, ${literal(initial)})`))]
    const text = `INSERT INTO ${quote(schema.name)} (${names}) VALUES (${values})`
    this.insertions.set(schema, text)
    return text
  }

  private update(schema: Schema, localId: number, cells: Cell[]) {
    const stored = cells.filter(([column]) => isStored(column))
    // An UPDATE with nothing to set would be a syntax error.
    if (stored.length === 0) return
    const changes = stored.map(([{ name }]) => `${quote(name)} = ?`)
    const values = [...stored.map(([, value]) => value), localId]
    this.engine.run(`UPDATE ${quote(schema.name)} SET ${changes} WHERE "localId" = ?`, values)
  }

  private putElements(table: string, owner: number, elements: string[], isNewOwner: boolean) {
    if (!isNewOwner) {
      const present = this.engine.all(`SELECT element FROM ${table} WHERE owner = ?`, [owner]).flat()
      // An unchanged list costs one read; any difference replaces all its elements.
      if (present.length === elements.length && present.every((element, i) => element === elements[i])) return
      this.engine.run(`DELETE FROM ${table} WHERE owner = ?`, [owner])
    }
    // For owner 7, `["a","b"]` becomes the rows (7, 0, a) and (7, 1, b).
    if (!elements.length) return
    // Together: a call for each would take longer than writing all the rest of the row.
    this.engine.run(`INSERT INTO ${table} SELECT ?, key, value FROM json_each(?)`, [owner, JSON.stringify(elements)])
  }
}

/** The getters see the columns alone: a whole object would cost more than writing the row. */
function derive(schema: Schema, values: RowValues): Cell[] {
  const derived = schema.columns.filter(({ isDerived }) => isDerived)
  if (derived.length === 0) return []
  // Made without the constructor, so no field is initialised and nothing is observed.
  const row = Object.create(schema.type.prototype) as Record<string, unknown>
  schema.fields.forEach(({ name, kind }, index) => (row[name] = decode(kind, values[index + 1]!)))
  return derived.map((column) => [column, deriveOne(column, row)])
}

/** A row whose text nobody can read is kept all the same, and is only found by its other columns. */
function deriveOne(column: Column, row: Record<string, unknown>) {
  try {
    return encode(column, row[column.name])
  } catch (error) {
    // Passed on so that the caller can wait and write the row again; caught here, it would leave a
    // null for a value that is merely late.
    if (error instanceof NotYet) throw error
    debugLog(`${column.name} of a row can't be read`, { error, tag: 'store' })
    return null
  }
}
