import { toList, toMap, type JsonMap } from '#app/base/json.ts'
import { debugLog } from '#app/base/log.ts'
import type { NamedType } from '#app/base/types.ts'
import { patchJson } from '#app/store/json-text.ts'
import { readAs, toPlain, type Reading } from '#app/store/models.ts'

interface Attributes {
  /** The text from which the map was made. */
  text: string
  map: JsonMap
  /** Values as last read by each key, with the stored value that they were made of. */
  read: Map<string, { from: unknown; reading: unknown; value: unknown }>
  /** Changes that aren't in the text yet. */
  waiting: JsonMap
}

const attributes = new WeakMap<object, Attributes>()

// eslint-disable-next-line @typescript-eslint/no-explicit-any
type AbstractClass = abstract new (...args: any[]) => object

/** Gives a class an open set of values, kept as one JSON object in one of its texts. */
export function AttributeMixin<Base extends AbstractClass>(base: Base) {
  abstract class WithAttributes extends base {
    /** The text that holds the values; the class says which of its fields that is. */
    abstract get attributeMixin(): string
    abstract set attributeMixin(text: string)

    /** The values as JSON. It follows the text, whoever changes that. */
    get attrMap(): JsonMap {
      return attributesOf(this).map
    }

    containsKey(key: string) {
      return (this.attrMap[key] ?? null) !== null
    }

    /** Without a reading the value as it is stored. Fails when the value is of another kind. */
    getAttr<T = unknown>(key: string): T | undefined
    getAttr<T>(key: string, reading: Reading<T>): T | undefined
    getAttr<T>(key: string, reading?: Reading<T>): T | undefined {
      const { map, read } = attributesOf(this)
      const from = map[key] ?? undefined
      if (from === undefined || !reading) return from as T | undefined
      const known = read.get(key)
      if (known?.from === from && known.reading === reading) return known.value as T
      const value = readAs(reading, from)
      read.set(key, { from, reading, value })
      return value
    }

    /** The object stored under its class's name, or another key; nothing when it can't be read. */
    findAttr<T>(type: NamedType<T>, key = type.typeName): T | undefined {
      try {
        return this.getAttr(key, type)
      } catch (error) {
        debugLog(`The attribute ${key} can't be read`, { error, tag: 'attributes' })
        return undefined
      }
    }

    getAttrList<T = unknown>(key: string, read?: (element: unknown) => T): T[] {
      return toList(this.attrMap[key], read)
    }

    /** With `updateJson` false the value stays in memory until the next write. */
    setAttr(key: string, value: unknown, { updateJson = true } = {}) {
      const { map, read, waiting } = attributesOf(this)
      const json = withUnknown(value, map[key])
      waiting[key] = json
      map[key] = json
      read.set(key, { from: json, reading: (value as object | null)?.constructor, value })
      if (updateJson) writeText(this)
    }

    /** Stores the object under its class's name. */
    setAttrObj(value: object, { isEncode = true } = {}) {
      this.setAttr((value.constructor as NamedType).typeName, value, { updateJson: isEncode })
    }

    removeAttr(key: string) {
      const { map, read, waiting } = attributesOf(this)
      if (!(key in map)) return
      delete map[key]
      read.delete(key)
      waiting[key] = undefined
      writeText(this)
    }

    getCacheAttributeKeys() {
      return Object.keys(this.attrMap).filter((key) => key.includes('_index'))
    }

    /** The search words that the attributes give, such as `is_top_index:true`. */
    getAttributeIndexData() {
      return this.getCacheAttributeKeys().map((key) => getSearchIndexValue(key, this.attrMap[key]))
    }
  }
  return WithAttributes
}

export const getSearchIndexValue = (key: string, value: unknown) => `${key}:${value}`

type Host = { attributeMixin: string }

function attributesOf(host: Host): Attributes {
  const text = host.attributeMixin
  const known = attributes.get(host)
  if (known?.text === text) return known
  const map = { ...(toMap(text) ?? {}), ...known?.waiting }
  const made = { text, map, read: known?.read ?? new Map(), waiting: known?.waiting ?? {} }
  if (known) keepEqual(known.map, map)
  attributes.set(host, made)
  return made
}

/** Values that didn't change stay the same, and with them the objects that were read from them. */
function keepEqual(before: JsonMap, now: JsonMap) {
  for (const [key, value] of Object.entries(now))
    if (JSON.stringify(before[key]) === JSON.stringify(value)) now[key] = before[key]
}

function writeText(host: Host) {
  const held = attributesOf(host)
  held.text = patchJson(host.attributeMixin, held.waiting)
  held.waiting = {}
  host.attributeMixin = held.text
}

/** What the value's class doesn't know of the stored object stays in it. */
function withUnknown(value: unknown, stored: unknown): unknown {
  const plain = toPlain(value)
  const before = isModel(value) ? toMap(stored) : undefined
  return before ? { ...unknownTo(value as object, before), ...(plain as JsonMap) } : plain
}

const isModel = (value: unknown) => typeof (value as { toJson?: unknown } | null)?.toJson === 'function'

function unknownTo(value: object, stored: JsonMap) {
  const type = value.constructor as NamedType<{ toJson(): JsonMap }>
  const known = type.fromJson?.({ ...stored })?.toJson() ?? stored
  return Object.fromEntries(Object.entries(stored).filter(([key]) => !(key in known)))
}
