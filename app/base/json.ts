import { debugLog } from './log.ts'

export type JsonMap = Record<string, unknown>
export type Reader<T> = (json: JsonMap) => T

const mayHoldLargeInteger = /\d{16}|[:,[]\s*-?\d[\d.]*e\+?\d/i

/**
 * Integers beyond 2^53 would come out rounded: such a number becomes null. An id stays the text that it was, which
 * `toInteger` refuses: a row without its id would be taken for a new one.
 */
export const parseJson = (text: string): unknown =>
  mayHoldLargeInteger.test(text) ? JSON.parse(text, leaveOutRounded) : JSON.parse(text)

const leaveOutRounded = (key: string, value: unknown, context?: { source?: string }) =>
  isRounded(value) ? (key.endsWith('id') ? context!.source : null) : value

export const isRounded = (value: unknown) => Number.isInteger(value) && !Number.isSafeInteger(value)

/** Marks a number that `writeJson` writes as 18.0, because its readers refuse 18. It survives `postMessage`. */
export const real = (value: number): object => Object(value)

export const realOrNull = (value: number | undefined) => (value === undefined ? null : real(value))

/** Marks a number that `writeJson` writes as it stood, however large. */
export const exact = (source: string): object => Object.assign(Object(Number(source)), { toJSON: () => rawJson(source) })

export const writeJson = (value: unknown) => JSON.stringify(value, keepReal)

const keepReal = (_key: string, value: unknown) =>
  value instanceof Number && /^-?\d+$/.test(String(value)) ? rawJson(`${value}.0`) : value

const { rawJSON: rawJson } = JSON as unknown as { rawJSON(text: string): unknown }

/** Marked reals are objects too, but not maps. */
export const isJsonMap = (value: unknown): value is JsonMap =>
  typeof value === 'object' && value !== null && !Array.isArray(value) && !(value instanceof Number)

// Each of these reads one value leniently and gives undefined where there is nothing of its kind.

export function toText(value: unknown): string | undefined {
  if (value === undefined || value === null) return undefined
  return typeof value === 'object' ? writeJson(value) : String(value)
}

export function toInteger(value: unknown): number | undefined {
  const number = toReal(value)
  if (isRounded(number)) throw new RangeError(`${value} is beyond 2^53`)
  return Number.isInteger(number) ? number : undefined
}

export function toReal(value: unknown): number | undefined {
  const isNumeric = typeof value === 'number' || value instanceof Number
  const isText = typeof value === 'string' && value.trim() !== ''
  const number = isNumeric || isText ? Number(value) : NaN
  return Number.isFinite(number) ? number : undefined
}

/** Servers send truth as true or 1; texts are false. */
export const toBoolean = (value: unknown): boolean | undefined =>
  value === undefined || value === null ? undefined : value === true || value === 1

/** A list may also arrive as its JSON text; anything else is an empty list. */
export function toList<T = unknown>(value: unknown, convert = (element: unknown) => element as T): T[] {
  const list = typeof value === 'string' ? decode(value) : value
  return Array.isArray(list) ? list.map((element) => convert(element)) : []
}

export const toModels = <T>(value: unknown, read: Reader<T>): T[] =>
  toList(value, (element) => {
    if (!isJsonMap(element)) throw new TypeError(`Expected an object, got ${writeJson(element)}`)
    return read(element)
  })

/** An object may also arrive as its JSON text. */
export function toModel<T>(value: unknown, read: Reader<T>): T | undefined {
  const map = toMap(value)
  return map && read(map)
}

export function toMap(value: unknown): JsonMap | undefined {
  const map = typeof value === 'string' ? decode(value) : value
  return isJsonMap(map) ? map : undefined
}

function decode(text: string) {
  try {
    return parseJson(text)
  } catch (error) {
    if (error instanceof SyntaxError) return undefined
    throw error
  }
}

/** Models by name; one that can't be read is left out. */
export function toModelMap<T>(value: unknown, read: Reader<T>): Record<string, T> {
  const models = Object.entries(toMap(value) ?? {}).flatMap(([name, json]) => {
    try {
      return isJsonMap(json) ? [[name, read(json)] as const] : []
    } catch (error) {
      debugLog(`${name} can't be read`, { error, tag: 'json' })
      return []
    }
  })
  return Object.fromEntries(models)
}

/** Removes, in place, what is null, an empty list or an empty map. */
export function clearNullValue(json: JsonMap) {
  for (const [key, value] of Object.entries(json)) if (isNothing(value)) delete json[key]
  return json
}

const isNothing = (value: unknown) =>
  value === undefined || value === null || (typeof value === 'object' && writesEmpty(value))

const writesEmpty = (value: object) =>
  Array.isArray(value) ? value.length === 0 : isPlain(value) && Object.keys(value).length === 0

const isPlain = (value: object) => Object.getPrototypeOf(value) === Object.prototype

/** A new map: `overlay` over `base`, maps within maps merged, lists replaced whole. */
export function deepMerge(base: JsonMap, overlay: JsonMap): JsonMap {
  const merged = Object.entries(overlay).map(([key, value]) => {
    const below = Object.hasOwn(base, key) ? base[key] : undefined
    return [key, isJsonMap(value) && isJsonMap(below) ? deepMerge(below, value) : value]
  })
  return { ...base, ...Object.fromEntries(merged) }
}
