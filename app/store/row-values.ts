import { decode, encode } from './codec.ts'
import type { SqlValue } from './engine.ts'
import { isJoined, merge } from './merge.ts'
import { memoryOf, type Row, type WriteRules } from './row.ts'
import type { Schema } from './schema.ts'

/** The stored form of a row: its local id, then its fields in the order of the schema. */
export type RowValues = readonly SqlValue[]

/** What a save sends. */
export interface RowWrite extends WriteRules {
  collection: string
  localId: number
  /** The object was never read from the database: it is a whole row, not a change of one. */
  isNew: boolean
  values: Record<string, SqlValue>
  /** The stored values that this object saw, where the write depends on them. */
  bases: Record<string, SqlValue>
}

type Fields = Record<string, unknown>

const fieldsOf = (row: object) => row as unknown as Fields

export function createRow<T extends Row>(schema: Schema<T>, values: RowValues): T {
  const row = new schema.type()
  const memory = memoryOf(row)
  const fields = fieldsOf(memory.plain)
  fields.localId = values[0]
  schema.fields.forEach(({ name, kind }, index) => {
    const value = values[index + 1]!
    if (value !== null) fields[name] = decode(kind, value)
  })
  memory.stored = values
  return row
}

/** Takes over a newer stored version, but not where the object holds unsaved changes. */
export function refreshRow(schema: Schema, row: Row, values: RowValues) {
  const memory = memoryOf(row)
  const stored = memory.stored
  memory.stored = values
  schema.fields.forEach((column, index) => {
    const theirs = values[index + 1]!
    const base = stored?.[index + 1] ?? column.initial
    if (theirs === base) return
    const mine = encode(column, fieldsOf(row)[column.name])
    const merged = merge(column.kind, { known: [base], ours: mine, theirs })
    if (merged !== mine) fieldsOf(row)[column.name] = decode(column.kind, merged ?? column.initial)
  })
}

/** What a saved object has seen: while the save was on its way it may have taken over what others had stored. */
export function seenSince(schema: Schema, stored: RowValues | undefined, { sent, base }: { sent: RowValues; base?: RowValues }): RowValues {
  if (!stored || !base || stored === base) return sent
  const join = (ours: SqlValue, index: number) =>
    index ? merge(schema.fields[index - 1]!.kind, { known: [base[index]!], ours, theirs: stored[index]! }) : ours
  return sent.map(join)
}

/** With `only`, the other columns of a stored row are given as they were last seen in the database. */
export function valuesOf(schema: Schema, row: Row, only?: readonly string[]): RowValues {
  const { stored } = memoryOf(row)
  const fields = schema.fields.map((column, index) => {
    const isLeftOut = stored && only && !only.includes(column.name) && !Number.isNaN(stored[index + 1])
    return isLeftOut ? stored[index + 1]! : (encode(column, fieldsOf(row)[column.name]) ?? column.initial)
  })
  return [row.localId, ...fields]
}

/** The object's value counts as its own change, even an equal one, whatever another thread stores meanwhile. */
export function claim(schema: Schema, row: Row, column: string) {
  const memory = memoryOf(row)
  memory.stored = memory.stored?.map((value, index) => (schema.fields[index - 1]?.name === column ? NaN : value))
}

export function writeOf(schema: Schema, row: Row, current: RowValues, rules: WriteRules): RowWrite {
  const { stored } = memoryOf(row)
  const cells = schema.fields.map((column, index) => ({
    column,
    value: current[index + 1]!,
    base: stored?.[index + 1],
  }))
  const changed = cells.filter(({ value, base }) => value !== base)
  const needed = [
    ...changed.filter(({ column: { kind }, value }) => isJoined(kind, value)),
    ...cells.filter(({ column }) => column.name === rules.guard?.by),
  ]
  return {
    ...rules,
    collection: schema.name,
    localId: row.localId,
    isNew: !stored,
    values: Object.fromEntries(changed.map(({ column, value }) => [column.name, value])),
    bases: Object.fromEntries(stored ? needed.map(({ column, base }) => [column.name, base!]) : []),
  }
}
