/*
 * Checks when a repeat rule occurs and when it reminds, and that a rule survives the way through
 * JSON. Most cases are rows of one table: days() builds the rule, asks getPeriodic for the
 * occurrences in a span and joins their dates into one text to compare. The tests below it call
 * getPeriodic, getAdvanceRemindTime or remindersOf themselves, because there the time of day
 * matters. They share the holidays in "around".
 */
import { expect, test } from 'vitest'
import { dayOf, type Day } from '#app/base/time.ts'
import { getPeriodic, type Surroundings } from './occurrences.ts'
import { getAdvanceRemindTime, remindersOf } from './reminders.ts'
import { RepeatAttribute } from './repeat-attribute.ts'

const hour = 3_600_000
/**
 * All four are weekdays. 3 and 4 October 2026 are a weekend and not listed, so in the case of
 * skipped days it is skipWorkDay that leaves them out.
 */
const holidays = ['2026-10-01', '2026-10-02', '2026-10-05', '2027-01-01']
const around: Surroundings = { defaultTimes: [], isHoliday: (day) => holidays.includes(day) }
/**
 * Times are text from the year down to microseconds, so they can be cut with slice() to the part a
 * test is about.
 */
const at = (day: Day, time = '10:00') => `${day} ${time}:00.000000`

/** Month and day of all occurrences from the first day to the last. */
function days(rule: Partial<RepeatAttribute>, from: Day, to: Day) {
  const event = { createdAt: '2026-06-10 08:00:00.000000', eventTime: rule.eventTime }
  const span = { from: at(from, '00:00'), to: at(to, '23:59') }
  return getPeriodic(RepeatAttribute.of(rule), event, span, around).map((time) => dayOf(time).slice(5)).join(' ')
}

// Days that a month lacks are treated in two ways: the 31st of a monthly rule moves back to the
// month's last day, while a yearly 29 February becomes 1 March. The fifth Wednesday of August
// 2026, which has only four, is 2 September. With every second week from Wednesday 10 June, the
// Monday of that week is already over, the next week is passed over, and 22 and 24 June follow.
// Intervals of 0, -3 and 0.5 count as 1.
test.each<[string, Partial<RepeatAttribute>, Day, Day, string]>([
  ['every third day, in phase for years', { unit: 'day', value: 3, eventTime: at('2026-06-10') }, '2029-06-01', '2029-06-10', '06-03 06-06 06-09'],
  ['nothing before the event', { unit: 'day', eventTime: at('2026-06-10') }, '2026-06-01', '2026-06-12', '06-10 06-11 06-12'],
  ['every second week by calendar weeks', { unit: 'week', value: 2, week: [3, 1], eventTime: at('2026-06-10') }, '2026-06-01', '2026-07-05', '06-10 06-22 06-24'],
  ['the weekday of the day it was written', { unit: 'week' }, '2026-06-20', '2026-07-02', '06-24 07-01'],
  ['the last day of short months', { unit: 'month', day: [31], eventTime: at('2026-01-31') }, '2027-02-01', '2027-04-30', '02-28 03-31 04-30'],
  ['the last Friday, without a stored mode', { unit: 'month', monthWeek: [{ '-1': 5 }], eventTime: at('2026-06-26') }, '2026-06-01', '2026-07-31', '06-26 07-31'],
  ['a fifth weekday runs on', { unit: 'month', monthWeek: [{ 5: 3 }], eventTime: at('2026-07-29') }, '2026-09-01', '2026-09-10', '09-02'],
  ['the last workday', { unit: 'month', monthMode: 2, workdayPosition: 0, eventTime: at('2026-05-29') }, '2026-05-01', '2026-06-30', '05-29 06-30'],
  ['a birthday, from the day of birth', { unit: 'year', eventTime: at('1958-03-15') }, '2030-01-01', '2031-12-31', '03-15 03-15'],
  ['a leap day', { unit: 'year', eventTime: at('2024-02-29') }, '2026-01-01', '2028-12-31', '03-01 03-01 02-29'],
  ['the second Sunday of May', { unit: 'year', yearMonth: 5, yearWeekNumber: 2, yearWeek: 7, eventTime: at('2026-05-10') }, '2026-05-11', '2027-12-31', '05-09'],
  ['workdays skip holidays of every year', { unit: 'statutoryWorkDay', eventTime: at('2026-06-10') }, '2026-12-31', '2027-01-04', '12-31 01-04'],
  ['no workday on which it was written', { unit: 'workDay', eventTime: at('2026-06-13') }, '2026-06-10', '2026-06-16', '06-15 06-16'],
  ['skipped days', { unit: 'day', skipWorkDay: true, skipStatutoryHolidays: true, eventTime: at('2026-06-10') }, '2026-10-01', '2026-10-06', '10-06'],
  ['the end itself', { unit: 'day', deadTime: at('2026-06-12'), eventTime: at('2026-06-10') }, '2026-06-10', '2026-06-30', '06-10 06-11 06-12'],
  ['a day as the end', { unit: 'month', day: [12, 30], deadTime: at('2026-07-12', '00:00'), eventTime: at('2026-06-12') }, '2026-06-10', '2026-12-30', '06-12 06-30 07-12'],
  ['1970 is no end', { unit: 'day', deadTime: at('1970-01-01', '00:00'), eventTime: at('2026-06-10') }, '2030-06-10', '2030-06-11', '06-10 06-11'],
  ['a one-off event and its deadline', { deadTime: at('2026-06-30'), eventTime: at('2026-06-20') }, '2026-06-01', '2026-12-31', '06-20 06-30'],
  ['an endless pause between hours', { unit: 'hour', value: 1e12, eventTime: at('2026-06-10') }, '2026-06-10', '2026-06-30', '06-10 06-10'],
  ...[0, -3, 0.5, 1e9].map((value): [string, Partial<RepeatAttribute>, Day, Day, string] => [
    `an interval of ${value} ends`, { unit: 'month', value, eventTime: at('2026-06-10') }, '2026-06-10', '2026-07-10', value === 1e9 ? '06-10' : '06-10 07-10',
  ]),
])('%s', (_, rule, from, to, expected) => {
  expect(days(rule, from, to)).toBe(expected)
})

// Learned at 23:50, the review 30 minutes later would fall on 00:20 and moves to 09:00. Twelve
// hours later is 11:50, which stays. One day later is 23:50 again and becomes 09:00 on the 12th,
// and so do the later ones, each on the following morning.
test('review after learning, never at night', () => {
  const rule = RepeatAttribute.of({ unit: 'ebbinghaus', eventTime: at('2025-06-10', '23:50') })
  const times = getPeriodic(rule, {}, { from: at('2025-06-11', '00:00'), to: at('2025-07-01') }, around)
  expect(times.map((time) => time.slice(8, 16))).toEqual(
    ['11 09:00', '11 11:50', '12 09:00', '13 09:00', '15 09:00', '18 09:00', '26 09:00'],
  )
})

// Midnight stands for "no time of day", so the count starts at 14:20, when it was written: 5 and
// 30 minutes later, then 12 hours, which is 02:20 and moves to 09:00, then a full day.
test('what has no time of day is reviewed from when it was written down', () => {
  const rule = RepeatAttribute.of({ unit: 'ebbinghaus', eventTime: at('2026-06-10', '00:00') })
  const written = { createdAt: at('2026-06-10', '14:20') }
  const times = getPeriodic(rule, written, { from: written.createdAt, to: at('2026-06-11', '23:59') }, around)
  expect(times.map((time) => time.slice(8, 16))).toEqual(['10 14:25', '10 14:50', '11 09:00', '11 14:20'])
})

// From one day ahead on, whole days are counted back by date and the rest is taken as a time of
// day. 38 hours are one day and 14 hours, hence 14:00 on the day before and not 06:00. Seven days
// leave no rest, which gives 09:00. Five minutes are simply subtracted.
test.each([
  ['2026-06-10 20:00', 5 * 60_000, '2026-06-10 19:55'],
  ['2026-06-10 20:00', 38 * hour, '2026-06-09 14:00'],
  ['2026-06-10 08:00', 7 * 24 * hour, '2026-06-03 09:00'],
])('reminded of %s %s ms ahead', (occurrence, ahead, expected) => {
  expect(getAdvanceRemindTime(`${occurrence}:00.000000`, ahead).slice(0, 16)).toBe(expected)
})

test('one ring a minute, none on a day that is left out', () => {
  // The event falls on Fridays at 09:00. Being reminded on time and at the fixed time of 9:00 meet
  // in the same minute and must ring once. 33 hours are one day and 9 hours, so 09:00 on Thursday.
  const rule = RepeatAttribute.of({
    unit: 'week',
    eventTime: at('2026-09-25', '09:00'),
    advanceRemindTime: [0, 33 * hour],
    specificRemindTimes: [{ hour: 9, minute: 0 }],
    skipStatutoryHolidays: true,
  })
  // Starts at 10:00, after the ring of 25 September, which is therefore not expected.
  const span = { from: at('2026-09-25'), to: at('2026-10-10') }
  // 2 October is left out with its reminder; 8 October announces the 9th.
  expect(remindersOf(rule, {}, span, around).map(({ time }) => time.slice(5, 16))).toEqual(['10-08 09:00', '10-09 09:00'])
  expect(remindersOf(Object.assign(rule, { closeRemind: true }), {}, span, around)).toEqual([])
})

test('a rule comes back from JSON as it was, and the least of one is short', () => {
  const json = {
    unit: 'month', close_remind: false, value: 2, week: [1, 5], day: [15], specific_remind_times: ['09:05'],
    advance_remind_time: [900000], continuous_reminder: true, month_week: [{ 2: 3 }], month_mode: 1,
    workday_position: 0, year_month: 3, year_mode: 1, year_week_number: -1, year_week: 7,
    skip_statutory_holidays: true, skip_work_day: false, periodic_time_of_day: { hour: 7, minute: 30 },
    event_time: at('2026-06-10'), dead_time: at('2027-06-10'),
  }
  // Going through text turns whatever objects toJson() leaves in the map into the plain data that
  // is compared.
  expect(JSON.parse(JSON.stringify(RepeatAttribute.fromJson(json).toJson()))).toEqual(json)
  // An unknown unit becomes none, and fields that were never set aren't written.
  expect(RepeatAttribute.fromJson({ unit: 'weekly' }).toJson()).toEqual({ unit: 'none', close_remind: false })
  // A value of the wrong kind is refused, and the error names the field.
  expect(() => RepeatAttribute.fromJson({ value: {} })).toThrow('value')
})
