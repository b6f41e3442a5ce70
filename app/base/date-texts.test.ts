/*
 * Checks how times turn into Chinese texts: by pattern, relative to today, relative to a given
 * time, and as week of the month or zodiac sign. What depends on today runs under a ManualClock,
 * and the real clock returns after each test.
 */
import { afterEach, beforeEach, describe, expect, test } from 'vitest'
import { setClock } from './clock.ts'
import {
  calculateConstellation,
  getFeedTime,
  getGroupTime,
  getWeekOfMonth,
  toDisplayTime,
  toFormat,
  toSimpleTime,
  weekOfMonthString,
} from './date-texts.ts'
import { ManualClock } from './manual-clock.ts'

afterEach(() => setClock())

test('patterns', () => {
  expect(toFormat('2024-03-05 15:04:09.123456', 'yyyy年M月d日 E hh:mm')).toBe('2024年3月5日 周二 03:04')
  expect(toFormat('2024-03-05', 'yy-MM-dd HH:mm:ss')).toBe('24-03-05 00:00:00')
})

describe('on Thursday, 14 March 2024', () => {
  beforeEach(() => setClock(new ManualClock('2024-03-14T10:00')))

  // Monday at midnight falls under the month, because a time must be later than the week's start
  // to belong to the week. Tomorrow counts as neither week nor month, so it gets its full date.
  test.each([
    ['2024-03-14 08:04:00.000000', '今天 08:04', '今天', '08:04'],
    ['2024-03-13 08:04:00.000000', '昨天 08:04', '昨天', '03月13日'],
    ['2024-03-12 08:04:00.000000', '周二 08:04', '本周', '03月12日'],
    ['2024-03-11 00:00:00.000000', '11日 00:00', '本月', '03月11日'],
    ['2024-03-02 08:04:00.000000', '2日 08:04', '本月', '03月02日'],
    ['2024-02-29 08:04:00.000000', '02月29日 08:04', '2024年02月', '02月29日'],
    ['2024-03-15 08:04:00.000000', '03月15日 08:04', '2024年03月', '03月15日'],
    ['2023-12-31 08:04:00.000000', '12月31日 08:04', '2023年12月', '2023年12月31日'],
  ])('%s', (time, feed, group, display) => {
    expect([getFeedTime(time), getGroupTime(time), toDisplayTime(time)]).toEqual([feed, group, display])
  })

  test('a feed without months', () => {
    expect(getFeedTime('2024-02-09 08:04:00.000000', { isShowMonth: false })).toBe('09日 08:04')
  })
})

// The night the clocks go back has an hour more: 25 hours and 20 minutes lie between the two
// times, yet the calendar day decides.
test('yesterday is the day before, also when the clocks change', () => {
  const zone = process.env.TZ
  process.env.TZ = 'America/New_York'
  setClock(new ManualClock('2024-11-04T00:30'))
  expect(getFeedTime('2024-11-03 00:10:00.000000')).toBe('昨天 00:10')
  process.env.TZ = zone
})

test.each([
  ['2024-03-05 09:30:00.000000', '09:30'],
  ['2024-03-04 09:30:00.000000', '4日 09:30'],
  ['2024-02-04 09:30:00.000000', '2月4日 09:30'],
  ['2023-03-05 09:30:00.000000', '2023年3月5日 09:30'],
])('%s beside 2024-03-05', (time, expected) => {
  expect(toSimpleTime(time, '2024-03-05 08:00:00.000000')).toBe(expected)
})

// September 2024 begins on a Sunday, so its first row holds one day and the 2nd opens row 2.
// December does too: (7 + 31 - 1) / 7 rounds up to 6.
test('weeks of a month are the rows of its calendar', () => {
  expect(['2024-04-07', '2024-04-08', '2024-09-01', '2024-09-02', '2024-12-31'].map(getWeekOfMonth)).toEqual([
    1, 2, 1, 2, 6,
  ])
  expect(weekOfMonthString('2024-12-31')).toBe('六')
})

// No sign in the table begins by 19 January, so the fallback gives the one that began in December.
test.each([
  ['2024-01-19', '摩羯座'],
  ['2024-01-20', '水瓶座'],
  ['2024-12-21', '射手座'],
  ['2024-12-22', '摩羯座'],
])('born on %s: %s', (day, sign) => {
  expect(calculateConstellation(day)).toBe(sign)
})
