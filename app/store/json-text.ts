import { isJsonMap, parseJson, real, writeJson, type JsonMap } from '#app/base/json.ts'

/** Reads an object's text so that writing it gives every number back as it stood: 18.0 stays 18.0. */
export function readExactly(text: string): JsonMap {
  parseJson(text)
  const value: unknown = text.includes('.0') ? JSON.parse(text, markReal) : JSON.parse(text)
  if (!isJsonMap(value)) throw new TypeError('The text holds no JSON object')
  return value
}

function markReal(this: unknown, _key: string, value: unknown, context?: { source?: string }) {
  return typeof value === 'number' && /^-?\d+\.0+$/.test(context?.source ?? '') ? real(value) : value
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
