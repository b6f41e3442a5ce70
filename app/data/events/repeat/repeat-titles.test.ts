/*
 * Pins the exact Chinese wording for repetitions, reminders, deadlines and event times. Each case
 * builds a rule with `RepeatAttribute.of` and compares one whole string, so spaces and punctuation
 * count too. Only the last group depends on the current day and therefore sets the clock.
 */
import { afterEach, beforeEach, describe, expect, test } from 'vitest'
import { setClock } from '#app/base/clock.ts'
import { ManualClock } from '#app/base/manual-clock.ts'
import { RepeatAttribute } from './repeat-attribute.ts'
import { AlertTitleType, deadTimeTitle, eventTimeTitle, getAlertTitle, getRepeatIntervalTitle } from './repeat-titles.ts'

/**
 * In milliseconds, the measure of `advanceRemindTime`.
 */
const day = 86_400_000
const at = (time: string) => `${time}:00.000000`

// Without a chosen weekday or day of the month, the title takes it from `eventTime`: 12 June 2026
// is a Friday. With neither, the bare unit remains.
test.each<[Partial<RepeatAttribute>, string]>([
  [{}, '不重复'],
  [{ unit: 'day', value: 3 }, '每3天'],
  [{ unit: 'week', week: [1, 3, 5] }, '每周一，三，五'],
  [{ unit: 'week', value: 2, week: [6, 7] }, '每2周 六，日'],
  [{ unit: 'week' }, '每周'],
  [{ unit: 'week', eventTime: at('2026-06-12 10:00') }, '每周五'],
  [{ unit: 'month', day: [1, 15] }, '每月 1、15 日'],
  [{ unit: 'month', eventTime: at('2026-06-12 10:00') }, '每月 12 日'],
  [{ unit: 'month', value: 2, monthMode: 1, monthWeek: [{ '-1': 5 }] }, '每2月 最后一个周五'],
  [{ unit: 'month', monthMode: 2, workdayPosition: 1 }, '每月 第一个工作日'],
  [{ unit: 'year', yearMonth: 3, day: [1, 15] }, '每年 3 月 1、15 日'],
  [{ unit: 'year', yearMonth: 5, yearWeekNumber: 2, yearWeek: 7 }, '每年5月第2个周日'],
  [{ unit: 'year' }, '每年'],
  [{ unit: 'workDay' }, '工作日(周一至周五)'],
  [{ unit: 'statutoryWorkDay', value: 2 }, '每2个法定工作日'],
])('%o reads %s', (rule, title) => {
  expect(getRepeatIntervalTitle(RepeatAttribute.of(rule), '不重复')).toBe(title)
})

// Times on the day come first, then the advances from short to long, whatever their order in the
// rule. Advances are rounded down and named once: 24 and 26 hours both read as one day, and 10
// days as one week.
test.each<[Partial<RepeatAttribute>, string]>([
  [{}, '不提醒'],
  [{ specificRemindTimes: [{ hour: 9, minute: 0 }] }, '当天09:00'],
  [{ specificRemindTimes: [{ hour: 9, minute: 0 }, { hour: 12, minute: 0 }], advanceRemindTime: [0, day] }, '当天09:00，12:00，准时，提前1天'],
  [{ advanceRemindTime: [2 * day, 0, 900_000, day] }, '准时，15分钟，提前1天，2天'],
  [{ advanceRemindTime: [day, day + 7_200_000] }, '提前1天'],
  [{ advanceRemindTime: [10 * day] }, '提前1周'],
])('reminders %o read %s', (rule, title) => {
  expect(getAlertTitle(RepeatAttribute.of(rule), AlertTitleType.advanceRemindTime, { defaultValue: '不提醒' })).toBe(title)
})

test('what was never chosen says nothing', () => {
  // The list has one entry for each title type, so a new type fails here until it is added.
  expect(Object.values(AlertTitleType).map((type) => getAlertTitle(new RepeatAttribute(), type))).toEqual(['', '', '', ''])
})

// Each day lists its deadline title, then its event title. Weeks start on Monday: from Wednesday
// the 11th, Saturday the 14th is still this week and Monday the 16th is next week. From a Sunday,
// tomorrow is both.
describe.each([
  ['Wednesday', '2025-06-11', {
    '2025-06-11': ['今天', '今天 09:00'],
    '2025-06-12': ['明天 ', '明天  09:00'],
    '2025-06-14': ['6月14日 周六', '6月14日 周六 09:00'],
    '2025-06-16': ['下周 6月16日 周一', '6月16日 下周一 09:00'],
    '2025-07-02': ['7月2日 周三', '7月2日 周三 09:00'],
    '2026-01-05': ['2026年1月5日 周一', '2026年1月5日 周一 09:00'],
  }],
  ['the last Sunday of a month', '2025-08-31', { '2025-09-01': ['明天 下周一', '明天 下周一 09:00'] }],
])('on %s', (_, today, titles) => {
  // An hour before the times under test, so that 09:00 today still lies ahead.
  beforeEach(() => setClock(new ManualClock(`${today}T08:00`)))
  afterEach(() => setClock())

  test.each(Object.entries(titles))('%s', (day, [deadline, event]) => {
    const time = at(`${day} 09:00`)
    expect(deadTimeTitle(RepeatAttribute.of({ deadTime: time }))).toBe(deadline)
    expect(eventTimeTitle(RepeatAttribute.of({ eventTime: time }))).toBe(event)
  })
})
