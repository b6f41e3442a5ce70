import { debugLog } from '#app/base/log.ts'
import { allCollections } from './collection.ts'
import { decode, encode } from './codec.ts'
import type { Engine, SqlValue } from './engine.ts'
import { isRefusedRow } from './faults.ts'
import { columnsIn } from './fill-columns.ts'
import { NotYet } from './procedure.ts'
import { RowTables } from './row-tables.ts'
import type { RowValues } from './row-values.ts'
import type { Column, Schema } from './schema.ts'
import { quote } from './sql.ts'
import { fillNewFile, readNote, writeNote } from './tables.ts'

/** Answers the row as it is to be kept, or nothing. */
type Review = (schema: Schema, values: RowValues) => RowValues | undefined

const reviews: Review[] = []

/** Rows of a damaged file pass here on their way into the new one: some of them rely on rows that are missing now. */
export const reviewRescued = (review: Review) => reviews.push(review)

/** Writes all that can be read of a damaged file into a new one. */
export async function rescue(damaged: Engine, fresh: Engine) {
  const schemas = [...allCollections().values()]
  const lastId = findLastId(damaged, schemas)
  const rows = new RowTables(fresh)
  await fillNewFile(fresh, schemas, async () => {
    for (const schema of schemas)
      for (const portion of readableRows(damaged, schema, lastId)) await keep(fresh, rows, schema, portion)
    writeNote(fresh, 'nextId', lastId + 1)
  })
}

/** Rows may have been there that can't be read. Their ids never come again. */
const unseenIds = 10_000

function findLastId(engine: Engine, schemas: Schema[]) {
  const highest = (schema: Schema) => engine.all(`SELECT max("localId") FROM ${quote(schema.name)}`)[0]![0]
  const found = schemas.map((schema) => Number(unlessUnreadable(() => highest(schema)) ?? 0))
  const noted = Number(unlessUnreadable(() => readNote(engine, 'nextId')) ?? 0)
  return Math.max(noted, ...found) + unseenIds
}

function unlessUnreadable<T>(read: () => T) {
  try {
    return read()
  } catch {
    return undefined
  }
}

type Range = readonly [first: number, last: number]
type Read = (first: number, last: number) => RowValues[]

const portion = 200

/** So many ranges that can't be read lie on pages that are gone: smaller ones would bring nothing back. */
const hopeless = 4000

/** Goes through the ids. A range that can't be read is tried again in halves. */
function* readableRows(engine: Engine, schema: Schema, lastId: number) {
  const read = unlessUnreadable(() => reading(engine, schema))
  let ranges: Range[] = read ? [[1, lastId]] : []
  while (ranges.length && ranges.length < hopeless) {
    const unread: Range[] = []
    for (const range of ranges) yield* readRange(read!, range, unread)
    ranges = unread
  }
}

function* readRange(read: Read, [first, last]: Range, unread: Range[]) {
  while (first <= last) {
    const rows = unlessUnreadable(() => read(first, last))
    if (!rows) return void unread.push(...halves(first, last))
    yield rows
    first = rows.length === portion ? (rows.at(-1)![0] as number) + 1 : last + 1
  }
}

function halves(first: number, last: number): Range[] {
  const middle = Math.floor((first + last) / 2)
  return first === last ? [] : [[first, middle], [middle + 1, last]]
}

/** An earlier version of the app may have left the file without the newest tables and columns. */
function reading(engine: Engine, schema: Schema): Read {
  const present = columnsIn(engine, schema)
  if (present.size === 0) return () => []
  const columns = ['localId', ...schema.fields.map(({ name }) => name)]
  const names = columns.map((name) => (present.has(name) ? quote(name) : 'NULL'))
  const where = 'WHERE "localId" BETWEEN ? AND ? ORDER BY "localId" LIMIT ?'
  const sql = `SELECT ${names} FROM ${quote(schema.name)} ${where}`
  return (first, last) => inOrder(engine.all(sql, [first, last, portion]), first)
}

/** On a damaged page SQLite finds rows that can't be there, even before the first one that was asked for. */
function inOrder(rows: RowValues[], first: number) {
  let next = first
  for (const [id] of rows as [number][]) {
    if (id < next) throw new RangeError(`Row ${id} stands where ${next} or a later one should`)
    next = id + 1
  }
  return rows
}

async function keep(engine: Engine, rows: RowTables, schema: Schema, found: RowValues[]) {
  try {
    engine.transact(() => {
      for (const values of found) keepRow(engine, rows, schema, values)
    })
  } catch (error) {
    if (!(error instanceof NotYet)) throw error
    await error.ready
    await keep(engine, rows, schema, found)
  }
}

/** What was read may be nonsense: such a row is left out. */
function keepRow(engine: Engine, rows: RowTables, schema: Schema, found: RowValues) {
  engine.run('SAVEPOINT row')
  try {
    const values = review(schema, [found[0]!, ...schema.fields.map((column, index) => sound(column, found[index + 1]!))])
    if (values) rows.put(schema, undefined, values)
  } catch (error) {
    if (!isRefusedRow(error)) throw error
    debugLog(`Row ${found[0]} of ${schema.name} is left out`, { error, tag: 'store' })
    engine.run('ROLLBACK TO row')
  }
  engine.run('RELEASE row')
}

const sound = (column: Column, value: SqlValue) => encode(column, decode(column.kind, value)) ?? column.initial

const review = (schema: Schema, values: RowValues) =>
  reviews.reduce<RowValues | undefined>((kept, review) => kept && review(schema, kept), values)
