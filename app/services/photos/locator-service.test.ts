/*
 * Checks how LocatorService shares and keeps a fix. The clock is moved by hand, and the phone's
 * location and permission are replaced, so that each test decides when a fix ages and whether it
 * succeeds.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { setClock } from '#app/base/clock.ts'
import { ManualClock } from '#app/base/manual-clock.ts'
import { location } from '#app/platform/location.ts'
import { permissions } from '#app/platform/permissions.ts'
import { LocatorService } from './locator-service.ts'

const beijing = { latitude: 39.9, longitude: 116.4 }
let clock: ManualClock
let locator: LocatorService

beforeEach(() => {
  setClock((clock = new ManualClock('2024-03-05T08:09:10')))
  locator = new LocatorService()
  vi.restoreAllMocks()
  vi.spyOn(location, 'isOn').mockResolvedValue(true)
  vi.spyOn(permissions, 'status').mockResolvedValue('granted')
})

test('all who ask share one fix, which serves for five minutes', async () => {
  const current = vi.spyOn(location, 'current').mockResolvedValue(beijing)
  const [one, other] = await Promise.all([locator.determinePosition(1000), locator.determinePosition(1000)])
  expect(one).toBe(other)
  await clock.advance(299_000)
  expect(await locator.determinePosition(1000)).toBe(one)
  expect(current).toHaveBeenCalledTimes(1)
  // Now the place is exactly 300 000 milliseconds old, which no longer counts as fresh, so the
  // phone is asked again.
  await clock.advance(1000)
  current.mockRejectedValue(new Error('timeout'))
  expect(await locator.determinePosition(1000)).toBeUndefined()
  expect(String(locator.getLastLocation())).toBe('39.9,116.4')
})

test('who can wait longer than a fix that failed gets one of his own', async () => {
  vi.spyOn(location, 'current').mockRejectedValueOnce(new Error('timeout')).mockResolvedValueOnce(beijing)
  // The second call joins the fix of the first; when that fails, 1000 is less than 60 000, so it
  // asks again and gets the second answer.
  const [hasty, patient] = await Promise.all([locator.determinePosition(1000), locator.determinePosition(60_000)])
  expect([hasty, patient]).toEqual([undefined, beijing])
})
