import { toMap, type JsonMap } from '#app/base/json.ts'
import type { NamedType } from '#app/base/types.ts'

/** What a typed read wants: a class with `fromJson`, or a function that makes the value of the stored one. */
export type Reading<T> = NamedType<T> | ((value: unknown) => T)

const isClass = <T>(reading: Reading<T>): reading is NamedType<T> => 'typeName' in reading

export function readAs<T>(reading: Reading<T>, value: unknown): T {
  if (!isClass(reading)) return reading(value)
  const json = toMap(value)
  if (!json || !reading.fromJson) throw new TypeError(`This is no ${reading.typeName}`)
  return reading.fromJson(json)
}

/** The value as JSON; objects write themselves through their `toJson`, however deep they lie. */
export function toPlain(value: unknown): unknown {
  if (Array.isArray(value)) return value.map(toPlain)
  if (typeof value !== 'object' || value === null || value instanceof Number) return value
  const json = (value as { toJson?(): JsonMap }).toJson?.() ?? value
  return Object.fromEntries(Object.entries(json).map(([key, inner]) => [key, toPlain(inner)]))
}
