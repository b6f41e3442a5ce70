import type { JsonMap } from '#app/base/json.ts'
import type { SqlValue } from './engine.ts'
import type { RowValues } from './row-values.ts'
import type { Schema } from './schema.ts'

/** The row as text; what every new row has is left out. */
export function packRow({ fields }: Schema, [, ...values]: RowValues): string {
  const cells = fields.map(({ name, initial }, index) => ({ name, initial, value: values[index]! }))
  const own = cells.filter(({ name, value, initial }) => value !== initial && name !== 'agreed')
  return JSON.stringify(Object.fromEntries(own.map(({ name, value }) => [name, value])))
}

export function unpackRow({ fields }: Schema, text: string): RowValues {
  const values = JSON.parse(text) as JsonMap
  return [0, ...fields.map(({ name, initial }) => (name in values ? (values[name] as SqlValue) : initial))]
}

/**
 * A row that also lives elsewhere keeps in its column `agreed` what it was when both sides last had the same, for
 * as long as it differs: only with that can two changes be joined. Nobody else changes what stays on this phone.
 */
export function keepAgreed(schema: Schema, stored: RowValues | undefined, next: SqlValue[]) {
  const place = schema.fields.findIndex(({ name }) => name === 'agreed')
  if (place < 0) return next
  const read = (name: string, values: RowValues) => schema.valueIn(values, name)
  const row = [0, ...next]
  const isInStep = read('isSync', row) && !read('isError', row)
  if (isInStep || read('storageMode', row) === 'local') return next.with(place, null)
  const isEdited = stored && read('updatedAt', stored) !== read('updatedAt', row)
  return isEdited && next[place] === null ? next.with(place, packRow(schema, stored)) : next
}
