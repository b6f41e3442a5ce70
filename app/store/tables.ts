import type { Engine, SqlValue } from './engine.ts'
import { columnsIn, deriveAnew, fillColumns, wasCarried } from './fill-columns.ts'
import { DamagedFile } from './faults.ts'
import { elementKey, elementsTable, isStored, literal, quote } from './sql.ts'
import type { Column, Schema } from './schema.ts'

/** Raised when older apps must no longer write the file; new columns alone don't ask for it. */
const fileVersion = 1

/** What stands in the version's place until a file holds all that it is to hold. */
const unfinished = 0

/** What stands there when a part of the file can't be read. */
export const damaged = -1

/** Creates what the file lacks. It never takes anything away: columns of other versions stay with their rows. */
export function openTables(engine: Engine, schemas: Schema[], version = fileVersion) {
  refuseFile(readVersion(engine))
  engine.run('CREATE TABLE IF NOT EXISTS "store" (name TEXT PRIMARY KEY, value) WITHOUT ROWID')
  const wanted = JSON.stringify(schemas.map(outline))
  if (readNote(engine, 'schema') === wanted) return
  engine.transact(() => {
    for (const schema of schemas) {
      const added = openTable(engine, schema)
      if (added.size && wasCarried(engine, schema)) fillColumns(engine, schema, added)
      if (schema.columns.some(({ name, isDerived }) => isDerived && added.has(name))) deriveAnew(engine, schema)
    }
    writeVersion(engine, version)
    writeNote(engine, 'schema', wanted)
  })
}

const outline = ({ name, columns, unique, indexes }: Schema) => [
  name,
  columns.map(({ name, kind, isDerived }) => [name, kind, isDerived]),
  unique,
  indexes,
]

export const readNote = (engine: Engine, name: string) =>
  engine.all('SELECT value FROM "store" WHERE name = ?', [name])[0]?.[0]

export const writeNote = (engine: Engine, name: string, value: SqlValue) =>
  engine.run('INSERT OR REPLACE INTO "store" VALUES (?, ?)', [name, value])

const readVersion = (engine: Engine) => engine.all('PRAGMA user_version')[0]![0] as number

const writeVersion = (engine: Engine, version: number) => engine.run(`PRAGMA user_version = ${version}`)

export const isUnfinished = (engine: Engine) => readVersion(engine) === unfinished

/** The next start looks for what can be saved. */
export const markDamaged = (engine: Engine) => writeVersion(engine, damaged)

function refuseFile(version: number) {
  if (version > fileVersion) throw new Error('数据由更新版本的应用保存，请先更新应用')
  if (version === damaged) throw new DamagedFile()
}

/** A new file that counts only when `fill` is done, and can be thrown away before. */
export async function fillNewFile(engine: Engine, schemas: Schema[], fill: () => Promise<void>) {
  openTables(engine, schemas, unfinished)
  await fill()
  writeVersion(engine, fileVersion)
}

/** Answers with the columns that the table didn't have. */
function openTable(engine: Engine, schema: Schema) {
  const table = quote(schema.name)
  const columns = schema.columns.filter(isStored).map(declare)
  engine.run(`CREATE TABLE IF NOT EXISTS ${table} (${['"localId" INTEGER PRIMARY KEY', ...columns].join(', ')})`)
  const present = columnsIn(engine, schema)
  const added = schema.columns.filter((column) =>
    isStored(column) ? !present.has(column.name) : !isThere(engine, elementsTable(schema, column.name)),
  )
  for (const column of schema.columns) {
    if (column.kind === 'list') openElements(engine, elementsTable(schema, column.name), `${schema.name}.${column.name}`)
    if (isStored(column) && !present.has(column.name)) engine.run(`ALTER TABLE ${table} ADD COLUMN ${declare(column)}`)
  }
  for (const key of schema.unique) openIndex(engine, schema, 'UNIQUE INDEX', key)
  for (const key of schema.indexes) openIndex(engine, schema, 'INDEX', key)
  return new Set(added.map(({ name }) => name))
}

const isThere = (engine: Engine, table: string) => engine.all(`PRAGMA table_info(${table})`).length > 0

const declare = ({ name, kind, initial }: Column) =>
  `${quote(name)} ${sqlType(kind)}${initial === null ? '' : ` NOT NULL DEFAULT ${literal(initial)}`}`

const sqlType = (kind: Column['kind']) =>
  kind === 'int' || kind === 'bool' ? 'INTEGER' : kind === 'real' ? 'REAL' : 'TEXT'

function openIndex(engine: Engine, schema: Schema, kind: string, key: string[]) {
  const name = quote(`${schema.name}(${key})`)
  engine.run(`CREATE ${kind} IF NOT EXISTS ${name} ON ${quote(schema.name)} (${key.map(quote).join(', ')})`)
}

function openElements(engine: Engine, table: string, name: string) {
  const columns = 'owner INTEGER, position INTEGER, element TEXT NOT NULL, PRIMARY KEY (owner, position)'
  engine.run(`CREATE TABLE IF NOT EXISTS ${table} (${columns}) WITHOUT ROWID`)
  engine.run(`CREATE INDEX IF NOT EXISTS ${quote(`${name}(element)`)} ON ${table} (${elementKey('element')}, owner)`)
}
