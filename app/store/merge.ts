import { isJsonMap, writeJson, type JsonMap } from '#app/base/json.ts'
import type { SqlValue } from './engine.ts'
import { readExactly } from './json-text.ts'
import type { Column } from './schema.ts'

/** Two versions of one value that were made apart. */
export interface Apart<Value> {
  /** The last one that both sides had; behind it earlier ones of ours that they may have seen. */
  known: readonly Value[]
  ours: Value
  theirs: Value
  /** Whose stands where both changed the same; ours, unless it says so. */
  later?: 'ours' | 'theirs'
  /** Both may go on writing: what they have added to the end of a line becomes two lines, or each join would tear their sentences. */
  isOpen?: boolean
}

/** Joins the texts, or answers with nothing where they are no rich texts. */
type JoinTexts = (apart: Apart<unknown>) => string | undefined

let joinTexts: JoinTexts = () => undefined

/** What joins rich texts is large: each thread gets it when it needs it. */
export function setJoinTexts(join: JoinTexts) {
  joinTexts = join
}

/** Whether a change of the value is joined with what others stored meanwhile. */
export const isJoined = (kind: Column['kind'], value: SqlValue) =>
  kind === 'json' || kind === 'list' || (typeof value === 'string' && value.startsWith('[{'))

/** Joins two changes of one stored value: JSON objects by their keys, however deep, lists by their elements. */
export function merge(kind: Column['kind'], apart: Apart<SqlValue>): SqlValue {
  const { known, ours, theirs } = apart
  if (ours === theirs || known.includes(theirs)) return ours
  if (known.every((value) => value === ours)) return theirs
  if (kind === 'json') return joinValues(mapValues(apart, (text) => text || '{}'))
  if (kind === 'list') return writeJson(joinValues(mapValues(apart, (text) => JSON.parse(String(text ?? '[]')) as unknown)))
  return joinValues(apart)
}

/** JSON texts that say the same count as equal. */
export function isEqualValue(kind: Column['kind'], one: SqlValue, other: SqlValue) {
  return one === other || (kind === 'json' && isSame(readMap(one || '{}') ?? one, readMap(other || '{}') ?? other))
}

/** The same for JSON values. A list of anything but names or ids is one value, and so is a text unless it is `isWords`. */
export const joinValues = <Value>(apart: Apart<Value>, isWords = false) =>
  joinJson(apart, isWords ? joinWords : undefined) as Value

function joinJson(apart: Apart<unknown>, joinPlain?: JoinTexts): unknown {
  const { known, ours, theirs, later = 'ours' } = apart
  if (isSame(ours, theirs) || known.some((value) => isSame(value, theirs))) return ours
  // Where we have only taken back something of ours, they may still have it.
  if (known.every((value) => isSame(value, ours))) return theirs
  const maps = mapValues(apart, readMap)
  if (maps.ours && maps.theirs && !isWhole(maps.ours)) {
    const joined = joinMaps(mapValues(maps, (map) => map ?? {}))
    return typeof ours === 'string' ? writeJson(joined) : joined
  }
  if (isNames(ours) && isNames(theirs)) return joinNames(mapValues(apart, (value) => (isNames(value) ? value : [])))
  const text = joinTexts(apart) ?? joinPlain?.(apart)
  return text ?? (known.some((value) => isSame(value, ours)) ? theirs : apart[later])
}

/** Whether two JSON values say the same, in whatever order their keys stand. */
export function isSame(one: unknown, other: unknown): boolean {
  if (one === other) return true
  if (!isJsonMap(one) || !isJsonMap(other)) return writeJson(one) === writeJson(other)
  return Object.keys({ ...one, ...other }).every((key) => isSame(one[key], other[key]))
}

const mapValues = <Value, Result>({ known, ours, theirs, later }: Apart<Value>, change: (value: Value) => Result): Apart<Result> => ({
  known: known.map(change),
  ours: change(ours),
  theirs: change(theirs),
  later,
})

/** 08:30 and 09:00 make no 09:30, and a timer that one stops and the other starts again runs or doesn't. */
const isWhole = (map: JsonMap) => 'minute' in map || 'is_active' in map

function joinMaps(maps: Apart<JsonMap>): JsonMap {
  const keys = Object.keys({ ...maps.theirs, ...maps.ours })
  // The page that writes a diary joins it in the same way: by two rules they would tear sentences after all.
  const valuesAt = (key: string) => ({ ...mapValues(maps, (map) => map[key]), isOpen: key === 'diary' })
  const joined = keys.map((key) => [key, joinJson(valuesAt(key), plainTexts.get(key))])
  return Object.fromEntries(joined.filter(([, value]) => value !== undefined))
}

/** Where several people write into one text that has no looks. */
const plainTexts = new Map([
  ['say', joinWords],
  ['remark', joinWords],
  ['food', joinTags],
])

/** Line by line, like a rich text without any looks. */
function joinWords(apart: Apart<unknown>) {
  if (typeof apart.ours !== 'string' || typeof apart.theirs !== 'string') return undefined
  const joined = joinTexts(mapValues(apart, (text) => writeJson([{ insert: `${text ?? ''}\n` }])))
  return joined && (JSON.parse(joined) as [{ insert: string }])[0].insert.slice(0, -1)
}

/** Names with a "," behind each. */
function joinTags(apart: Apart<unknown>) {
  const read = (text: unknown) => [...new Set(String(text ?? '').split(',').map((name) => name.trim()))].filter(Boolean)
  return joinNames(mapValues(apart, read)).map((name) => `${name},`).join('')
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

/** In the order of the side that changed it; what the other one added comes behind the same element as there. */
function joinNames({ known, ours, theirs }: Apart<Name[]>) {
  const before = known[0]!
  const isRemoved = (name: Name) =>
    (before.includes(name) && !theirs.includes(name)) || (!ours.includes(name) && known.some((list) => list.includes(name)))
  const isOrderOurs = !isSame(ours.filter((name) => before.includes(name)), before.filter((name) => ours.includes(name)))
  const [order, others] = isOrderOurs ? [ours, theirs] : [theirs, ours]
  const joined = order.filter((name) => !isRemoved(name))
  for (const [index, name] of others.entries()) {
    if (isRemoved(name) || joined.includes(name)) continue
    const previous = others.slice(0, index).findLast((name) => joined.includes(name))
    joined.splice(previous === undefined ? 0 : joined.indexOf(previous) + 1, 0, name)
  }
  return joined
}
