import { isJsonMap, toMap, type JsonMap } from './json.ts'
import { parseTime, type WallTime } from './time.ts'

/** How one value is read from JSON and written back; reading fails where it is of the wrong kind. */
export interface JsonForm<T> {
  read(value: unknown): T
  write(value: T): unknown
}

export type ValueOf<Form> = Form extends JsonForm<infer T> ? T : never

function kind<T>(name: string, isKind: (value: unknown) => value is T): JsonForm<T> {
  const read = (value: unknown) => {
    if (!isKind(value)) throw new TypeError(`${JSON.stringify(value)} is no ${name}`)
    return value
  }
  return { read, write: (value) => value }
}

export const text = kind('text', (value) => typeof value === 'string')
export const integer = kind('integer', (value): value is number => Number.isSafeInteger(value))
export const flag = kind('truth value', (value) => typeof value === 'boolean')

export const time: JsonForm<WallTime> = {
  read(value) {
    const time = parseTime(value)
    if (!time) throw new TypeError(`${value} is no time`)
    return time
  },
  write: (value) => value,
}

/** One of the members; anything else is the fallback. */
export const oneOf = <T extends string>(members: Record<string, T>, fallback: T): JsonForm<T> => ({
  read: (value) => Object.values(members).find((member) => member === value) ?? fallback,
  write: (value) => value,
})

/** Null and a missing key are nothing, and nothing is left out when it is written. */
export const optional = <T>({ read, write }: JsonForm<T>): JsonForm<T | undefined> => ({
  read: (value) => (value === undefined || value === null ? undefined : read(value)),
  write: (value) => (value === undefined ? undefined : write(value)),
})

export const listOf = <T>({ read, write }: JsonForm<T>): JsonForm<T[]> => ({
  read(value) {
    if (!Array.isArray(value)) throw new TypeError(`${JSON.stringify(value)} is no list`)
    return value.map(read)
  },
  write: (value) => value.map(write),
})

/** An object that may come as its JSON text. */
export const textual = <T>({ read, write }: JsonForm<T>): JsonForm<T> => ({ read: (value) => read(toMap(value)), write })

/** The same; whatever else comes is nothing. */
export const loose = <T>(form: JsonForm<T>): JsonForm<T | undefined> => ({
  ...optional(form),
  read: (value) => optional(form).read(toMap(value)),
})

type Fields = Record<string, JsonForm<never>>
type RecordOf<F> = { -readonly [Name in keyof F]: ValueOf<F[Name]> }

/** Its fields are named as in the app, `timeConfig`, and written as the server names them, `time_config`. */
export function record<const F extends { [Name in keyof F]: JsonForm<ValueOf<F[Name]>> }>(fields: F): JsonForm<RecordOf<F>> {
  const entries = Object.entries(fields as unknown as Fields).map(([name, form]) => ({ name, form, key: snakeCase(name) }))
  return {
    read(json) {
      if (!isJsonMap(json)) throw new TypeError(`${JSON.stringify(json)} is no object`)
      return Object.fromEntries(entries.map(({ name, form, key }) => [name, form.read(json[key])])) as unknown as RecordOf<F>
    },
    write(value): JsonMap {
      const written = entries.map(({ name, form, key }) => [key, form.write((value as Record<string, never>)[name]!)])
      return Object.fromEntries(written.filter(([, value]) => value !== undefined))
    },
  }
}

const snakeCase = (name: string) => name.replace(/[A-Z]/g, (letter) => `_${letter.toLowerCase()}`)
