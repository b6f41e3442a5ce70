/*
 * Files records under a fixed clock and compares group names, group order and the order within
 * each group with the table.
 */
import { afterEach, expect, test } from 'vitest'
import { setClock } from '#app/base/clock.ts'
import { ManualClock } from '#app/base/manual-clock.ts'
import { groupByDate } from './date-groups.ts'

afterEach(() => setClock())

// The narrowest name wins: on Thursday 08-01, 07-31 is yesterday and 07-30 belongs to this week,
// though both lie in the month before. Tomorrow, 05-16 in the first case, goes under its month's
// name, apart from 本月.
test.each([
  {
    now: '2024-05-15T15:00', // a Wednesday
    groups: {
      '2024年06月': ['06-01 08:00'],
      '2024年05月': ['05-16 00:00', '05-31 08:00'],
      今天: ['05-15 23:00', '05-15 00:00'],
      昨天: ['05-14 01:00'],
      本周: ['05-13 00:00', '05-13 10:00'],
      本月: ['05-12 23:59', '05-01 00:00'],
      '2024年04月': ['04-30 23:59'],
    },
  },
  {
    now: '2024-07-01T00:10', // a Monday
    groups: { 今天: ['07-01 00:05'], 昨天: ['06-30 23:00'], '2024年06月': ['06-29 12:00'] },
  },
  {
    now: '2024-08-01T09:00', // a Thursday
    groups: { '2024年08月': ['08-02 09:00'], 昨天: ['07-31 09:00'], 本周: ['07-30 09:00', '07-29 09:00'], '2024年07月': ['07-28 09:00'] },
  },
])('days are filed as the calendar has them: $now', ({ now, groups }) => {
  setClock(new ManualClock(now))
  // Hands the groups over oldest first, so the expected order can't come from the input.
  const records = Object.values(groups).reverse().flat()
  const filed = groupByDate(records.map((date) => ({ date: `2024-${date}:00.000000` })))
  expect(filed.map(({ name, records }) => [name, records.map(({ date }) => date.slice(5, 16))])).toEqual(Object.entries(groups))
})
