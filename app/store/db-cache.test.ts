/*
 * Runs the cache functions against a local store opened for each test, with a clock moved by hand
 * and user 7 logged in. A second Store on the same local store acts as another thread, whose
 * writes must reach the mirror that cacheNow reads.
 */
import { afterEach, beforeEach, expect, test } from 'vitest'
import { setClock } from '#app/base/clock.ts'
import { setLoginUserId } from '#app/base/login.ts'
import { ManualClock } from '#app/base/manual-clock.ts'
import { cacheDel, cacheGet, cacheNow, cacheSet, DbKeyMap, dbKeyMaps } from './db-cache.ts'
import { openLocalStore, type LocalStore } from './local-store.ts'
import { Store } from './store.ts'

let clock: ManualClock
let local: LocalStore

beforeEach(async () => {
  setClock((clock = new ManualClock('2024-03-05T08:00:00')))
  setLoginUserId(7)
  local = (await openLocalStore()).local
})

afterEach(() => setLoginUserId(undefined))

test('each user has his own values, at once after the write', async () => {
  expect(await cacheGet('theme')).toBeUndefined()
  // The read above has opened the mirror, so cacheSet puts the entry there before it first waits,
  // and cacheNow finds it while the save still runs.
  const saved = cacheSet('theme', { dark: true })
  expect(cacheNow('theme')).toEqual({ dark: true })
  await saved
  expect(await cacheGet('theme', undefined, { userId: 8 })).toBeUndefined()
  setLoginUserId(8)
  expect(cacheNow('theme')).toBeUndefined()
})

test('what another thread writes arrives, and there is one entry', async () => {
  await cacheSet('dataSync', true)
  const worker = new Store(local.connect(), 'sync')
  await worker.save([DbKeyMap.of({ key: 'dataSync', userId: 7, value: 'false' })], {})
  expect(cacheNow('dataSync')).toBe(false)
  expect(await cacheDel('dataSync')).toBe(true)
  expect(cacheNow('dataSync')).toBeUndefined()
  // cacheDel removes a single row, so 0 also shows that the other thread's save left no second
  // one.
  expect(await dbKeyMaps.where().count()).toBe(0)
})

test('an overwritten entry lives its first lifetime again, then it is gone', async () => {
  await cacheSet('tags', 1, { expireTime: 86_400 })
  await clock.advance(80_000_000)
  // The 5 is ignored: after 80,000 seconds the entry is still alive and keeps its 86,400, counted
  // anew from this write.
  await cacheSet('tags', 2, { expireTime: 5 })
  await clock.advance(86_399_000)
  expect(await cacheGet('tags')).toBe(2)
  await clock.advance(2_000)
  expect(await cacheGet('tags')).toBeUndefined()
  expect(await dbKeyMaps.where().count()).toBe(0)
  const worker = new Store(local.connect(), 'sync')
  await worker.save([DbKeyMap.of({ key: 'tags', userId: 7, value: '4', expireTime: 5 })], {})
  expect(cacheNow('tags')).toBe(4)
  await clock.advance(6_000)
  // The entry with 5 seconds has expired after 6, so this makes a new one that has no lifetime.
  await cacheSet('tags', 3)
  await clock.advance(86_401_000)
  expect(await cacheGet('tags')).toBe(3)
})
