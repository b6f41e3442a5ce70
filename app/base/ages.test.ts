/*
 * Checks ages written out in Chinese, the counts of years, months and weeks, and the nominal age
 * that grows at the lunar new year. The first two groups pass both dates in; the last sets a
 * ManualClock as today, which is taken back after each test.
 */
import { afterEach, expect, test } from 'vitest'
import { getAgeMonth, getAgeWeek, getAgeYear, getDisplayAgeTitle } from './ages.ts'
import { setClock } from './clock.ts'
import { calculateXuSui } from './lunar/xu-sui.ts'
import { ManualClock } from './manual-clock.ts'

afterEach(() => setClock())

// From 31 January to 1 March, February's 28 days cap the birthday at the 28th, so 1 + 28 - 28
// leaves one month and 1 day.
test.each([
  ['2024-01-15', '2024-03-10', '1 个月零 24 天'],
  ['2022-03-10', '2024-03-10', '2 岁 0个月 0 天'],
  ['2023-01-31', '2023-03-01', '1 个月零 1 天'],
  ['2023-12-31', '2024-02-29', '1 个月零 29 天'],
  ['2024-02-29', '2025-02-28', '11 个月零 30 天'],
  ['2024-02-29', '2025-03-01', '1 岁 0个月 0 天'],
  ['2022-12-05', '2023-01-04', '出生第 30 天'],
  ['2024-03-10', '2024-03-10', '出生第 1 天'],
  ['2024-03-10 08:00:00.000000', '2024-03-10', '出生第 1 天'],
  ['2024-03-10', '2024-03-09', ''],
])('born on %s, on %s: %s', (birth, now, title) => {
  expect(getDisplayAgeTitle(birth, { now })).toBe(title)
})

test('years, months and weeks', () => {
  expect(getAgeYear('2000-03-10', '2024-03-09')).toBe(23)
  expect(getAgeMonth('2024-01-31', '2024-02-01')).toBe(1)
  expect(getAgeWeek('2024-03-01', '2024-03-14')).toBe(1)
})

// The new year the day after the birth adds nothing; the next one, 2025-01-29, makes it 2.
test.each([
  ['2024-02-09', 1],
  ['2024-02-10', 1],
  ['2025-01-28', 1],
  ['2025-01-29', 2],
  ['2026-02-16', 2],
])('nominal age on %s, born on the last day of a lunar year', (today, age) => {
  setClock(new ManualClock(`${today}T12:00`))
  expect(calculateXuSui('2024-02-09')).toBe(age)
})
