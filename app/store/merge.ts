import { isJsonMap, writeJson, type JsonMap } from '#app/base/json.ts'
import type { SqlValue } from './engine.ts'
import { readExactly } from './json-text.ts'
import type { Column } from './schema.ts'

/** Joins two changes of one stored value that were made apart. `ours` holds where both changed the same. */
export function merge(kind: Column['kind'], base: SqlValue, ours: SqlValue, theirs: SqlValue): SqlValue {
  if (ours === base || ours === theirs) return theirs
  if (theirs === base) return ours
  if (kind === 'json') return joinValues(base || '{}', ours || '{}', theirs || '{}') as string
  if (kind !== 'list') return ours
  return writeJson(joinValues(...([base, ours, theirs].map(readList) as [unknown, unknown, unknown])))
}

/** JSON texts that say the same count as equal. */
export function isEqualValue(kind: Column['kind'], one: SqlValue, other: SqlValue) {
  return one === other || (kind === 'json' && isSame(readMap(one || '{}') ?? one, readMap(other || '{}') ?? other))
}

const readList = (text: SqlValue) => JSON.parse(String(text ?? '[]')) as unknown

/** The same for JSON: objects are joined by their keys, however deep, lists of names or ids by their elements. */
export function joinValues(base: unknown, ours: unknown, theirs: unknown): unknown {
  if (isSame(ours, base)) return theirs
  if (isSame(theirs, base)) return ours
  const [before, mine, other] = [base ?? {}, ours, theirs].map(readMap)
  if (before && mine && other) {
    const joined = joinMaps(before, mine, other)
    return typeof ours === 'string' ? writeJson(joined) : joined
  }
  const lists = [base ?? [], ours, theirs]
  return lists.every(isNames) ? joinNames(...(lists as [Name[], Name[], Name[]])) : ours
}

/** Whether two JSON values say the same, in whatever order their keys stand. */
export function isSame(one: unknown, other: unknown): boolean {
  if (one === other) return true
  if (!isJsonMap(one) || !isJsonMap(other)) return writeJson(one) === writeJson(other)
  return Object.keys({ ...one, ...other }).every((key) => isSame(one[key], other[key]))
}

function joinMaps(before: JsonMap, ours: JsonMap, theirs: JsonMap): JsonMap {
  const joined = Object.keys({ ...theirs, ...ours }).map((key) => [key, joinValues(before[key], ours[key], theirs[key])])
  return Object.fromEntries(joined.filter(([, value]) => value !== undefined))
}

/** Objects also stand in texts. */
function readMap(value: unknown): JsonMap | undefined {
  if (typeof value !== 'string') return isJsonMap(value) ? value : undefined
  try {
    return value.startsWith('{') ? readExactly(value) : undefined
  } catch {
    return undefined
  }
}

type Name = string | number

const isNames = (list: unknown): list is Name[] =>
  Array.isArray(list) &&
  new Set(list).size === list.length &&
  list.every((element) => typeof element === 'string' || typeof element === 'number')

/** What they added comes behind the same element as with them. */
function joinNames(before: Name[], ours: Name[], theirs: Name[]) {
  const joined = ours.filter((name) => theirs.includes(name) || !before.includes(name))
  for (const [index, name] of theirs.entries()) {
    if (before.includes(name) || joined.includes(name)) continue
    const previous = theirs.slice(0, index).findLast((name) => joined.includes(name))
    joined.splice(previous === undefined ? 0 : joined.indexOf(previous) + 1, 0, name)
  }
  return joined
}
