/*
 * Runs the scheduling of notifications against a clock moved by hand and looks at which ids are on
 * the screen. The module's state is shared by the tests, so it is emptied before each of them.
 */
import { afterEach, beforeEach, expect, onTestFinished, test } from 'vitest'
import { setClock } from '#app/base/clock.ts'
import { ManualClock } from '#app/base/manual-clock.ts'
import { notifications } from './notifications.ts'

const water = { channel: 'task', title: '喝水', body: '' }
const daily = { ...water, id: 7, at: '2024-03-05 08:30:00.000000', isDaily: true }
const once = { ...water, id: 8, at: '2024-05-01 00:00:00.000000' }
const shown = async () => (await notifications.shown()).map(({ id }) => id)
const hour = 3_600_000

beforeEach(() => notifications.cancelAll())
afterEach(() => setClock())

test('a daily reminder comes until it is cancelled, one in two months comes in two months', async () => {
  const clock = new ManualClock('2024-03-05T08:00')
  setClock(clock)
  await notifications.schedule(daily)
  await notifications.schedule(once)
  await clock.advance(hour)
  expect(await shown()).toEqual([7])
  await notifications.cancel(7)
  await clock.advance(50 * 24 * hour)
  // The clock stands in late April: 7 left both lists when cancelled, and 8 is due on 1 May.
  expect(await shown()).toEqual([])
  await clock.advance(10 * 24 * hour)
  expect(await shown()).toEqual([8])
})

test('in the hour that clocks show twice it still comes at its time', async () => {
  const zone = process.env.TZ
  process.env.TZ = 'America/New_York'
  onTestFinished(() => void (process.env.TZ = zone))
  // With the offset -05:00 this is the second 01:10 of that night; an hour earlier clocks showed
  // it with -04:00.
  const clock = new ManualClock('2024-11-03T01:10-05:00')
  setClock(clock)
  await notifications.schedule({ ...once, at: '2024-11-03 01:11:00.000000' })
  // It is now 01:10:59, a second too early.
  await clock.advance(59_000)
  expect(await shown()).toEqual([])
  await clock.advance(2000)
  expect(await shown()).toEqual([8])
})

test('what fell due while the app was closed is shown when it opens', async () => {
  setClock(new ManualClock('2024-03-05T08:00'))
  await notifications.schedule(daily)
  // The old clock never moves on, so only `open` can find what fell due.
  setClock(new ManualClock('2024-03-07T12:00'))
  await notifications.open()
  expect(await shown()).toEqual([7])
  // Today's 08:30 has passed by noon, so the next one is tomorrow's.
  expect((await notifications.pending())[0]!.at).toBe('2024-03-08 08:30:00.000000')
})
