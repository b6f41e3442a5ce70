import { exact, isJsonMap, isRounded, real, writeJson, type JsonMap } from '#app/base/json.ts'

const mayChange = /\.0|\d{16}/

/** Reads an object's text so that writing it gives every number back as it stood: 18.0 stays 18.0. */
export function readExactly(text: string): JsonMap {
  const value: unknown = mayChange.test(text) ? JSON.parse(text, markNumber) : JSON.parse(text)
  if (!isJsonMap(value)) throw new TypeError('The text holds no JSON object')
  return value
}

function markNumber(_key: string, value: unknown, context?: { source?: string }) {
  if (typeof value !== 'number') return value
  const { source = '' } = context!
  if (isRounded(value)) return exact(source)
  return /^-?\d+\.0+$/.test(source) ? real(value) : value
}

/** Sets and removes (`undefined`) top-level keys of an object's text; all others stay as they are. */
export function patchJson(text: string, changes: JsonMap) {
  const value = readExactly(text || '{}')
  for (const [key, change] of Object.entries(changes)) {
    if (change === undefined) delete value[key]
    else value[key] = change
  }
  return writeJson(value)
}
