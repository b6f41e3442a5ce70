/*
 * Drives the retries of `serverContact` on a manual clock, with a greeting that keeps failing and
 * asks for a retry after 3000 ms.
 */
import { expect, test, vi } from 'vitest'
import { setClock } from '#app/base/clock.ts'
import { ManualClock } from '#app/base/manual-clock.ts'
import { connectivity } from '#app/platform/connectivity.ts'
import { lifecycle } from '#app/platform/lifecycle.ts'
import { boostrap } from './boostrap.ts'
import { serverContact } from './server-contact.ts'

vi.mock('./boostrap.ts', () => ({ boostrap: vi.fn(async () => 3000) }))

test('ten retries with ever more patience, and a new start when the network or the user comes back', async () => {
  const clock = new ManualClock('2024-03-05T08:00')
  setClock(clock)
  serverContact.follow()
  await serverContact.request()
  // Ten retries 3 s apart are over after 30 s; the rest of the minute shows that no eleventh
  // follows.
  await clock.advance(60_000)
  expect(boostrap).toHaveBeenCalledTimes(11)
  expect(vi.mocked(boostrap).mock.calls.slice(0, 3)).toEqual([[5000], [10_000], [15_000]])

  connectivity.set(false)
  connectivity.set(true)
  lifecycle.set('paused')
  // The retry falls due while the app is paused and is dropped, so the count stays at 12.
  await clock.advance(60_000)
  expect(boostrap).toHaveBeenCalledTimes(12)
  lifecycle.set('resumed')
  expect(boostrap).toHaveBeenCalledTimes(13)
})
