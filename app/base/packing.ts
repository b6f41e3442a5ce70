/*
 * Carries values between threads as JSON text. `pack` sends the registered name along with a class
 * instance, and `unpack` uses that name to find the reader that rebuilds it; plain values need no
 * name.
 */
import { isJsonMap, parseJson, writeJson, type JsonMap } from './json.ts'
import { readerNamed, typeNameOf } from './types.ts'

/** A value on its way to another thread: JSON text, and the name of its class if it has one. */
export interface Packed {
  name?: string
  json?: string
}

export function pack(value: unknown): Packed {
  // For undefined, `writeJson` gives undefined, so `json` stays unset and `unpack` returns
  // undefined again.
  if (typeof value !== 'object' || value === null || !isInstance(value)) return { json: writeJson(value) }
  const name = typeNameOf(value)
  // Without a name the other side would get a plain map in place of the instance.
  if (name === undefined) throw new TypeError('Only plain values and registered types cross to other threads')
  return { name, json: writeJson(toJson(value)) }
}

const isInstance = (value: object) =>
  !Array.isArray(value) && Object.getPrototypeOf(value) !== Object.prototype

const toJson = (value: { toJson?(): JsonMap }) => value.toJson?.() ?? value

export function unpack({ name, json }: Packed): unknown {
  const value = json === undefined ? undefined : parseJson(json)
  if (name === undefined) return value
  const read = readerNamed(name)
  if (!read || !isJsonMap(value)) throw new TypeError(`Nothing here reads a ${name}`)
  return read(value)
}
