import { parseJson, writeJson } from '#app/base/json.ts'
import { debugLog } from '#app/base/log.ts'
import { getUserId } from '#app/base/login.ts'
import { millisecondsBetween, now } from '#app/base/time.ts'
import type { NamedType } from '#app/base/types.ts'
import { defineCollection } from './collection.ts'
import { Mirror } from './mirror.ts'
import { readAs, toPlain, type Reading } from './models.ts'
import { defineProcedure } from './procedure.ts'
import { Row } from './row.ts'

export class DbKeyMap extends Row {
  static readonly typeName = 'DbKeyMap'
  key = ''
  value?: string
  userId = 0
  /** In seconds from `updatedAt`; missing when the entry stays for ever. */
  expireTime?: number
  createdAt = now()
  updatedAt = now()

  get isExpired() {
    return this.expireTime !== undefined && millisecondsBetween(this.updatedAt, now()) > this.expireTime * 1000
  }
}

export const dbKeyMaps = defineCollection({
  type: DbKeyMap,
  columns: { key: 'text', value: 'text', userId: 'int', expireTime: 'int', createdAt: 'time', updatedAt: 'time' },
  unique: [['userId', 'key']],
})

/** Another thread may have written it again meanwhile. */
const dropExpired = defineProcedure('dropExpired', (tx, localId: number) => {
  if (tx.get(dbKeyMaps, localId)?.isExpired) tx.remove(dbKeyMaps, [localId])
})

const drop = ({ localId, key }: DbKeyMap) =>
  dropExpired(localId, { silent: true }).catch((error) => debugLog(`${key} could not be dropped`, { error, tag: 'cache' }))

interface OfUser {
  /** Without one, the user who is logged in. */
  userId?: number
}

interface Lasting extends OfUser {
  /** In seconds. A new entry without it stays; an overwritten one keeps what it had. */
  expireTime?: number
}

const entries = new Mirror<DbKeyMap>(dbKeyMaps)
const entryNamed = entries.by((entry) => [nameOf(entry.userId, entry.key)])
const nameOf = (userId: number, key: string) => `${userId} ${key}`

/** The value as it was last read, and what it was made of. */
const read = new WeakMap<DbKeyMap, { text: string; reading: unknown; value: unknown }>()

/** At once, from memory: for pages, whose mirrors are filled before the first route. */
export function cacheNow<T = unknown>(key: string, reading?: Reading<T>, { userId = getUserId() }: OfUser = {}) {
  const entry = entryNamed(nameOf(userId, key))
  if (entry?.isExpired) return void drop(entry)
  if (!entry?.value) return undefined
  const known = read.get(entry)
  if (known?.text === entry.value && known.reading === reading) return known.value as T | undefined
  const value = decode(entry.value, reading)
  read.set(entry, { text: entry.value, reading, value })
  return value
}

/** In every thread; the first question of a thread reads all entries, and what others write arrives. */
export async function cacheGet<T = unknown>(key: string, reading?: Reading<T>, ofUser: OfUser = {}) {
  await entries.open()
  return cacheNow(key, reading, ofUser)
}

/** The object stored under its class's name, or another key. */
export const cacheFind = <T>(type: NamedType<T>, { key = type.typeName, ...ofUser }: OfUser & { key?: string } = {}) =>
  cacheGet(key, type, ofUser)

export const cacheContainsKey = async (key: string) => (await cacheGet(key)) !== undefined

/** The new value can be read at once. A failed write is logged, and answers nothing instead of the row's id. */
export async function cacheSet(key: string, value: unknown, { expireTime, userId = getUserId() }: Lasting = {}) {
  try {
    if (!entries.isOpen) await entries.open()
    const known = entryNamed(nameOf(userId, key))
    if (known?.isExpired) entries.remove(known.localId)
    const entry = known && !known.isExpired ? known : DbKeyMap.of({ key, userId, expireTime })
    Object.assign(entry, { value: writeJson(toPlain(value)), updatedAt: now() })
    const saved = entry.save()
    entries.put(entry)
    return await saved
  } catch (error) {
    debugLog(`${key} could not be stored`, { error, tag: 'cache' })
    return undefined
  }
}

/** Stores an object under its class's name, or another key. */
export const cacheSetObject = (value: object, { key }: { key?: string } = {}) =>
  cacheSet(key ?? (value.constructor as NamedType).typeName, value)

/** Answers whether there was an entry. */
export async function cacheDel(key: string) {
  await entries.open()
  const entry = entryNamed(nameOf(getUserId(), key))
  if (entry) await dbKeyMaps.remove([entry.localId])
  return entry !== undefined
}

function decode<T>(text: string, reading?: Reading<T>): T | undefined {
  try {
    const value = parseJson(text)
    return reading && value !== null ? readAs(reading, value) : (value as T)
  } catch (error) {
    debugLog('A stored value can not be read', { error, tag: 'cache' })
    return undefined
  }
}
