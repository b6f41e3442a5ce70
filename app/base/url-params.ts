/*
 * Reads a query into a map, turning each value into a number, boolean, list of numbers or text,
 * and dotted keys into nested maps. Where a key repeats, the last one wins.
 */
import { isJsonMap, type JsonMap } from './json.ts'

const host = 'https://host'

/** The settings in an address's query, or in a bare query: typed values, `a.b=1` as a map within a map. */
export function toUrlParams(text: string): JsonMap {
  const isAddress = text.includes('://') || text.startsWith('/')
  const params: JsonMap = {}
  // URL.parse gives null for an address it can't read, which leaves the map empty.
  for (const [key, value] of URL.parse(isAddress ? text : `/?${text}`, host)?.searchParams ?? [])
    if (key !== '') setDeep(params, key.split('.'), readValue(value))
  return params
}

function setDeep(map: JsonMap, path: string[], value: unknown): void {
  const [key, ...rest] = path as [string, ...string[]]
  if (rest.length === 0) map[key] = value
  else setDeep(mapWithin(map, key), rest, value)
}

function mapWithin(map: JsonMap, key: string) {
  const held = Object.hasOwn(map, key) ? map[key] : undefined
  // A plain value in the way is replaced: a=1&a.b=2 ends as a map with b alone.
  return isJsonMap(held) ? held : (map[key] = {} as JsonMap)
}

const number = /^-?\d+(\.\d+)?$/

function readValue(text: string) {
  if (number.test(text)) return keepsExactly(text) ? Number(text) : text
  if (/^(true|false)$/i.test(text)) return text.toLowerCase() === 'true'
  const parts = text.split(',')
  return parts.length > 1 && parts.every((part) => number.test(part)) ? parts.map(Number) : text
}

/**
 * An integer that a number can't hold exactly, such as a long id, stays text.
 */
const keepsExactly = (text: string) => text.includes('.') || Number.isSafeInteger(Number(text))
