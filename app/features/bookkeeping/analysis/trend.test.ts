/*
 * Checks how a range is cut into points, at the lengths where the step changes from days to weeks
 * and from weeks to months.
 */
import { expect, test } from 'vitest'
import { add, daysBetween, type Day } from '#app/base/time.ts'
import { trendOf, type AnalysisTimeRange } from './trend.ts'

const cases: [range: AnalysisTimeRange, first: Day, last: Day, points: number, names: string, sums: number[]][] = [
  ['week', '2024-03-04', '2024-03-10', 7, '一二三四五六日', [1, 1, 1, 1, 1, 1, 1]],
  ['month', '2024-02-01', '2024-02-29', 29, '123', [1, 1, 1]],
  ['year', '2024-01-01', '2024-12-31', 12, '123', [31, 29, 31]],
  ['custom', '2024-03-05', '2024-03-05', 1, '5', [1]],
  ['custom', '2024-03-01', '2024-03-15', 15, '123', [1, 1, 1]],
  ['custom', '2024-03-01', '2024-03-16', 4, '3.13.83.153.16', [7, 7, 1, 1]],
  ['custom', '2024-01-01', '2024-03-31', 14, '1.11.8', [7, 7]],
  ['custom', '2024-01-15', '2024-04-20', 5, '1月2月3月4月4月', [17, 29, 31, 19, 1]],
]

test.each(cases)('%s from %s to %s has %i points, and each day in one of them', (range, first, last, count, names, sums) => {
  const length = daysBetween(first, last) + 1
  // Each day is worth 1, so a point's sum is the number of days it covers. The 16 days from 1
  // March give 7, 7, 1 and 1, the last being the extra point at the end.
  const { points } = trendOf(range, [first, last], new Map(Array.from({ length }, (_, index) => [add(first, { days: index }), 1])))
  expect(points).toHaveLength(count)
  // The names need only occur somewhere in the joined text.
  expect(points.map(({ name }) => name).join('')).toMatch(names)
  expect(points.map(({ sum }) => sum).slice(0, sums.length)).toEqual(sums)
  expect(points.reduce((total, { sum }) => total + sum, 0)).toBe(length)
})
