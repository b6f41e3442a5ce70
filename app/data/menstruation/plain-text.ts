import { isJsonMap, writeJson } from '#app/base/json.ts'

/** Any JSON value as one readable text, without quotes, so that a search finds the words within it. */
export function plainText(value: unknown): string {
  if (typeof value === 'string') return value
  if (Array.isArray(value)) return `[${value.map(plainText).join(', ')}]`
  if (!isJsonMap(value) || value instanceof Number) return writeJson(value)
  const entries = Object.entries(value).map(([key, inner]) => `${key}: ${plainText(inner)}`)
  return `{${entries.join(', ')}}`
}
