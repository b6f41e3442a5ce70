/*
 * Checks the pure counting functions with hand-made maps and times, without a store or a
 * controller: the longest run of days, records that have no time, and the average gap.
 */
import { expect, test } from 'vitest'
import { averageInterval, countDays } from './statistics.ts'

// The first case is unsorted on purpose: the 1st to the 3rd make a run of three, and the 5th
// starts again at one. In the last, 29 February joins the 28th to 1 March.
test.each([
  ['none', [], 0],
  ['a gap', ['2024-05-05', '2024-05-01', '2024-05-03', '2024-05-02'], 3],
  ['over the end of a year', ['2023-12-31', '2024-01-01'], 2],
  ['the later one is longer', ['2024-02-01', '2024-02-28', '2024-02-29', '2024-03-01'], 3],
])('consecutive days: %s', (_, days, expected) => {
  expect(countDays(new Map(days.map((day) => [day, 1]))).maxConsecutiveDays).toBe(expected)
})

test('a record without a time counts, but on no day', () => {
  const counts = new Map([['2024-05-01', 2], [undefined, 1]])
  expect(countDays(counts)).toMatchObject({ totalCount: 3, dailyCounts: new Map([['2024-05-01', 2]]) })
})

test('the time between records is what really passed', () => {
  const zone = process.env.TZ
  process.env.TZ = 'America/New_York'
  // Clocks in New York go back an hour that night, so 02:30:50 comes 3 hours, 30 minutes and 50
  // seconds after midnight; the seconds are cut off.
  expect(averageInterval(['2024-11-03 00:00:00.000000', '2024-11-03 02:30:50.000000'])).toBe(3 * 60 + 30)
  process.env.TZ = zone
  // Gaps of 90 and 150 minutes.
  expect(averageInterval(['2024-05-01 08:00', '2024-05-01 09:30', '2024-05-01 12:00'])).toBe(120)
  expect(averageInterval(['2024-05-01 08:00'])).toBeUndefined()
})
