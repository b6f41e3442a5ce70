/*
 * Holds the calendar table against the lunar-typescript library, month by month in both
 * directions, then pins down the cases where a date has no exact counterpart: missing leap months,
 * short months and days outside the table.
 */
import { LunarYear, Solar } from 'lunar-typescript'
import { expect, test } from 'vitest'
import { add } from '../time.ts'
import { lunarToSolar, nextLunarBirthday, solarToLunar } from './lunar.ts'
import { getChinaDayString, lunarFullDateString } from './names.ts'

test('every month begins and ends as published, both ways', () => {
  for (let year = 1888; year <= 2111; year++) {
    for (const published of LunarYear.fromYear(year).getMonthsInYear()) {
      // The library marks a leap month by a negative number, while `Lunar` keeps the number
      // positive and sets `isLeap`.
      const month = { year, month: Math.abs(published.getMonth()), isLeap: published.isLeap() }
      const first = Solar.fromJulianDay(published.getFirstJulianDay()).toYmd()
      const last = add(first, { days: published.getDayCount() - 1 })
      expect(solarToLunar(first)).toEqual({ ...month, day: 1 })
      expect(solarToLunar(last)).toEqual({ ...month, day: published.getDayCount() })
      expect(lunarToSolar({ ...month, day: 1 })).toBe(first)
    }
  }
})

// 2024 has no leap month and the one of 2025 follows another month, so both fall back to the
// regular second month. For 2112 there are no months to search, which gives undefined.
test.each([
  ['a leap month', 2023, 2, 1, true, '2023-03-22'],
  ['its namesake', 2023, 2, 1, false, '2023-02-20'],
  ['a leap month in a year without', 2024, 2, 1, true, '2024-03-10'],
  ['a leap month in a year with another', 2025, 2, 1, true, '2025-02-28'],
  ['a year beyond the table', 2112, 1, 1, false, undefined],
])('%s', (_, year, month, day, isLeap, expected) => {
  expect(lunarToSolar({ year, month, day, isLeap })).toBe(expected)
})

// On the birthday itself the distance is 0, and only a distance above 0 counts, so the next year's
// is taken. On 2026-01-01 the lunar year is still 2025; its twelfth month has 29 days, so a birth
// on the 30th gives 2026-02-16.
test.each([
  ['later in the year', '1958-09-27', '2026-09-24', '2026-09-25'],
  ['on the day itself, that of the next year', '1958-09-27', '2026-09-25', '2027-09-15'],
  ['born on the 30th of a month that has 29 days now', '2024-02-09', '2026-01-01', '2026-02-16'],
  ['born in a leap month', '2023-03-22', '2026-01-01', '2026-03-19'],
])('the next lunar birthday: %s', (_, birth, date, expected) => {
  expect(nextLunarBirthday(birth, date)).toBe(expected)
})

test('days outside the table have no lunar date', () => {
  // These lie just outside both ends: the first day of the table is 1888-02-12.
  expect([solarToLunar('1888-02-11'), solarToLunar('2112-01-29')]).toEqual([undefined, undefined])
})

test('names', () => {
  expect([1, 10, 11, 19, 20, 21, 30, 31].map(getChinaDayString)).toEqual([
    '初一',
    '初十',
    '十一',
    '十九',
    '二十',
    '廿一',
    '三十',
    '',
  ])
  expect(lunarFullDateString(solarToLunar('2024-02-10')!)).toBe('甲辰 龙 2024年正月初一日')
})
