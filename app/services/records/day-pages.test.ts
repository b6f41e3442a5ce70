/*
 * Checks the rules of day pages for a day that ends at four in the morning, and the last day that
 * can be opened from several time zones. The clock is fixed in each case, since the results depend
 * on the present moment.
 */
import { expect, onTestFinished, test } from 'vitest'
import { setClock } from '#app/base/clock.ts'
import { ManualClock } from '#app/base/manual-clock.ts'
import { cacheSet } from '#app/store/db-cache.ts'
import { openLocalStore } from '#app/store/local-store.ts'
import { atTimeOfPage, lastOpenDay, timeToWriteOn } from './day-pages.ts'

// At 00:46 on the 31st the page of the 30th is still current and keeps the real time. On the
// 29th's page 00:46 would fall before its start, so 04:00 is taken.
test.each([
  ['of the current page at this very moment', '2024-12-31T00:46', '2024-12-30', '2024-12-31 00:46'],
  ['of an earlier page under its own date', '2024-12-31T09:30', '2024-12-30', '2024-12-30 09:30'],
  ['of an earlier page not before it begins', '2024-12-31T00:46', '2024-12-29', '2024-12-29 04:00'],
  ['of tomorrow’s page not before it begins', '2024-12-31T00:46', '2024-12-31', '2024-12-31 04:00'],
])('with days that end at four, something is written %s', async (_, now, page, time) => {
  await openLocalStore()
  await cacheSet('endOfDayTime', '2024-01-01T04:00:00.000')
  setClock(new ManualClock(now))
  expect(timeToWriteOn(page).slice(0, 16)).toBe(time)
})

// From 23:30 on the 30th, 01:30 means the 31st, which still belongs to that page. From 14:00 on
// the 31st it would mean January 1st, still to come at 15:00, so the 31st's own 01:30 is taken.
test.each([
  ['2024-12-31 01:30', { hour: 23, minute: 30 }, '2024-12-30 23:30'],
  ['2024-12-30 23:30', { hour: 1, minute: 30 }, '2024-12-31 01:30'],
  ['2024-12-30 23:30', { hour: 4, minute: 0 }, '2024-12-30 04:00'],
  ['2024-12-31 14:00', { hour: 1, minute: 30 }, '2024-12-31 01:30'],
])('with days that end at four, %s moves to %o on its page, or to last night', async (time, timeOfDay, moved) => {
  await openLocalStore()
  await cacheSet('endOfDayTime', '2024-01-01T04:00:00.000')
  setClock(new ManualClock('2024-12-31T15:00'))
  expect(atTimeOfPage(time, timeOfDay).slice(0, 16)).toBe(moved)
})

// Twelve hours are added to the instant: 12:30Z becomes 00:30Z on the 10th, so tomorrow opens in
// China. In Auckland 11:30Z gives only the 9th, but the local date is already the 10th, and the
// later day wins.
test.each([
  ['in China in the afternoon', 'Asia/Shanghai', '2024-03-09T07:00Z', '2024-03-09'],
  ['in China in the evening, tomorrow', 'Asia/Shanghai', '2024-03-09T12:30Z', '2024-03-10'],
  ['in New York, the morning at home', 'America/New_York', '2024-03-09T23:00Z', '2024-03-10'],
  ['in Auckland, its own today', 'Pacific/Auckland', '2024-03-09T11:30Z', '2024-03-10'],
])('the last day that can be opened: %s', (_, zone, instant, day) => {
  const before = process.env.TZ
  process.env.TZ = zone
  onTestFinished(() => void (process.env.TZ = before))
  setClock(new ManualClock(instant))
  expect(lastOpenDay()).toBe(day)
})
