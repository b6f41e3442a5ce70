import { writeJson, type JsonMap } from '#app/base/json.ts'
import type { SqlValue } from './engine.ts'
import { patchJson, readExactly } from './json-text.ts'
import type { Column } from './schema.ts'

/**
 * Joins two changes of one value that were made apart. `mine` holds where both changed it; JSON objects
 * are joined by their top-level keys.
 */
export function merge(kind: Column['kind'], base: SqlValue, mine: SqlValue, theirs: SqlValue): SqlValue {
  if (mine === base || mine === theirs) return theirs
  if (theirs === base || kind !== 'json') return mine
  return mergeJson(base, mine, theirs) ?? mine
}

function mergeJson(base: SqlValue, mine: SqlValue, theirs: SqlValue) {
  const [before, ours, stored] = [base, mine, theirs].map(readObject)
  if (!before || !ours || !stored) return undefined
  const changed = Object.keys({ ...before, ...ours }).filter((key) => writeJson(before[key]) !== writeJson(ours[key]))
  return patchJson(String(theirs || '{}'), Object.fromEntries(changed.map((key) => [key, ours[key]])))
}

function readObject(text: SqlValue): JsonMap | undefined {
  try {
    return readExactly(String(text || '{}'))
  } catch {
    return undefined
  }
}
