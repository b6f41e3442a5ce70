/*
 * Translates field values to what the database keeps and back. `true` becomes 1 and a list becomes
 * JSON text.
 */
import type { SqlValue } from './engine.ts'
import type { Column } from './schema.ts'

/** A field's value as the database keeps it. */
export function encode({ name, kind }: Pick<Column, 'name' | 'kind'>, value: unknown): SqlValue {
  // Both become null, and `decode` turns null into `undefined`, so the difference is lost.
  if (value === undefined || value === null) return null
  if (kind === 'bool') return value ? 1 : 0
  if (kind === 'list') return JSON.stringify(value)
  if (isStorable(kind, value)) return value as SqlValue
  throw new TypeError(`${name} can't hold ${typeof value === 'object' ? JSON.stringify(value) : value}`)
}

export function decode(kind: Column['kind'], value: SqlValue): unknown {
  if (value === null) return undefined
  if (kind === 'bool') return value !== 0
  if (kind === 'list') return JSON.parse(value as string)
  return value
}

function isStorable(kind: Column['kind'], value: unknown) {
  // Beyond 2^53 - 1 neighbouring whole numbers can't be told apart, so such values are refused, as
  // are fractions.
  if (kind === 'int') return Number.isSafeInteger(value)
  if (kind === 'real') return Number.isFinite(value)
  return typeof value === 'string'
}
