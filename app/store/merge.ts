import type { SqlValue } from './engine.ts'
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
  const merged = { ...stored }
  for (const key of new Set([...Object.keys(before), ...Object.keys(ours)])) {
    if (JSON.stringify(before[key]) === JSON.stringify(ours[key])) continue
    if (key in ours) merged[key] = ours[key]
    else delete merged[key]
  }
  return JSON.stringify(merged)
}

function readObject(text: SqlValue): Record<string, unknown> | undefined {
  if (text === null || text === '') return {}
  try {
    const value = JSON.parse(String(text))
    return value && typeof value === 'object' && !Array.isArray(value) ? value : undefined
  } catch {
    return undefined
  }
}
