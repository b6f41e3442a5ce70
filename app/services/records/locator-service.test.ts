/*
 * Drives the finding of the phone's place with a clock moved by hand and a faked phone, then
 * checks what `locate` writes on a record.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { setClock } from '#app/base/clock.ts'
import { ManualClock } from '#app/base/manual-clock.ts'
import { DbMenstruation } from '#app/data/menstruation/db-menstruation.ts'
import { location } from '#app/platform/location.ts'
import { permissions } from '#app/platform/permissions.ts'
import { cacheSet } from '#app/store/db-cache.ts'
import { openLocalStore } from '#app/store/local-store.ts'
import { determinePosition, locate } from './locator-service.ts'

beforeEach(() => openLocalStore())

test('the phone is asked for its place once in five minutes, and records carry it unless the user minds', async () => {
  const clock = new ManualClock('2024-03-05T08:09:10')
  setClock(clock)
  permissions.standIn.set({ known: { location: 'granted' }, answers: {} })
  vi.spyOn(location, 'isOn').mockResolvedValue(true)
  const ask = vi.spyOn(location, 'current').mockResolvedValue({ latitude: 31.2, longitude: 121 })
  // The second call comes while the first is still searching and gets the same promise.
  await Promise.all([determinePosition(1000), determinePosition(1000)])
  await clock.advance(299_000)
  await determinePosition(1000)
  expect(ask).toHaveBeenCalledTimes(1)
  // The age is now exactly 300,000 ms, no longer below the limit, so the phone is asked again. The
  // failure gives undefined but leaves the last place stored, and `locate` still uses it below.
  await clock.advance(1000)
  ask.mockRejectedValue(new Error('too slow'))
  expect(await determinePosition(1000)).toBeUndefined()

  const placeOf = (record = new DbMenstruation()) => (locate(record), record.location)
  expect(placeOf()).toBe('31.2,121')
  await cacheSet('locationEnabled', false)
  expect(placeOf()).toBeUndefined()
})
