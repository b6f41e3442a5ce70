import type { JsonMap } from '#app/base/json.ts'
import type { SqlValue } from '#app/store/engine.ts'
import type { RowValues } from '#app/store/row-values.ts'
import type { Schema } from '#app/store/schema.ts'
import { staysHere, type StorageMode } from './storage-mode.ts'

/**
 * Versions of a row that the server may have had when others changed it: the last that both sides had, then those that
 * this phone has sent since and that nobody has answered. They lie in the column `agreed` for as long as the row
 * differs from the server's: only with them can two changes be joined.
 */
export function readAgreed({ fields }: Schema, text: string | null | undefined): RowValues[] {
  const versions = JSON.parse(text ?? '[]') as JsonMap[]
  return versions.map((version) => [0, ...fields.map(({ name, initial }) => (name in version ? (version[name] as SqlValue) : initial))])
}

/** What every new row has is left out. */
export function writeAgreed({ fields }: Schema, versions: readonly RowValues[]): string {
  const pack = ([, ...values]: RowValues) => {
    const cells = fields.map(({ name, initial }, index) => ({ name, initial, value: values[index]! }))
    const own = cells.filter(({ name, value, initial }) => value !== initial && name !== 'agreed')
    return Object.fromEntries(own.map(({ name, value }) => [name, value]))
  }
  return JSON.stringify(versions.map(pack))
}

export function addAgreed(schema: Schema, text: string | null | undefined, version: RowValues) {
  const versions = readAgreed(schema, text)
  const time = schema.valueIn(version, 'updatedAt')
  const isKnown = versions.some((known) => schema.valueIn(known, 'updatedAt') === time)
  return isKnown ? text! : writeAgreed(schema, [...versions, version])
}

/** The write that makes a row differ keeps what it was; so does one that changes a record which the socket carries. */
export function keepAgreed(schema: Schema, stored: RowValues | undefined, next: RowValues): RowValues {
  const [before, now] = [stored ?? next, next].map((values) => (name: string) => schema.valueIn(values, name)) as [Read, Read]
  const put = (text: SqlValue) => next.with(schema.fields.findIndex(({ name }) => name === 'agreed') + 1, text)
  const isInStep = now('isSync') && !now('isError')
  // Nobody else changes what has never left this phone.
  const isAlone = staysHere(now('storageMode') as StorageMode) && !now('remoteId')
  if (isInStep || isAlone) return put(null)
  const isEdited = before('updatedAt') !== now('updatedAt')
  const isCarried = before('isPermanentSync') && (isEdited || !now('isPermanentSync'))
  const agreed = now('agreed') as string | null
  return isCarried || (isEdited && agreed === null) ? put(addAgreed(schema, agreed, stored!)) : next
}

type Read = (name: string) => SqlValue
