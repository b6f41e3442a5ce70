import { isJsonMap, parseJson } from '#app/base/json.ts'
import { debugLog } from '#app/base/log.ts'
import type { Engine, SqlValue } from './engine.ts'
import { RowTables } from './row-tables.ts'
import { valuesOf } from './row-values.ts'
import type { Schema } from './schema.ts'
import { quote } from './sql.ts'

/** Where a class that has no columns of its own yet keeps the JSON that it came as. */
const received = 'wire'

export const columnsIn = (engine: Engine, { name }: Schema) =>
  new Set(engine.all(`PRAGMA table_info(${quote(name)})`).map(([, name]) => name as string))

/** Whether the class has got columns of its own since its rows were stored. */
export const wasCarried = (engine: Engine, schema: Schema) =>
  columnsIn(engine, schema).has(received) && !schema.columns.some(({ name }) => name === received)

/** Rows that were only carried along until now get their values from what was received; one that can't be read yet keeps it. */
export function fillColumns(engine: Engine, schema: Schema, added: ReadonlySet<string>) {
  const tables = new RowTables(engine)
  const [name, text] = [quote(schema.name), quote(received)]
  const texts = engine.all(`SELECT "localId", ${text} FROM ${name} WHERE ${text} <> '{}'`)
  for (const [localId, json] of texts) {
    const stored = tables.get(schema, localId as number)!
    const values = read(schema, localId, json)
    if (!values) continue
    const next = schema.fields.map(({ name }, index) => (added.has(name) ? values[index + 1]! : stored[index + 1]!))
    tables.put(schema, stored, [localId!, ...next])
    engine.run(`UPDATE ${name} SET ${text} = '{}' WHERE "localId" = ?`, [localId!])
  }
}

/** Rows that were stored before something was derived from them are found by it, too. */
export function deriveAnew(engine: Engine, schema: Schema) {
  const tables = new RowTables(engine)
  for (const [localId] of engine.all(`SELECT "localId" FROM ${quote(schema.name)}`)) {
    const stored = tables.get(schema, localId as number)!
    tables.put(schema, stored, stored)
  }
}

function read(schema: Schema, localId: SqlValue | undefined, text: SqlValue | undefined) {
  try {
    const json = parseJson(String(text))
    return isJsonMap(json) ? valuesOf(schema, schema.type.fromJson!(json)) : undefined
  } catch (error) {
    debugLog(`Row ${localId} of ${schema.name} keeps what it had`, { error, tag: 'store' })
    return undefined
  }
}
