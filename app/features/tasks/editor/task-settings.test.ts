/*
 * Checks the menu entries and the changes they make to a task's rule. The menu tests fix the clock
 * first, since the entries count from the present moment. The table at the end applies one
 * ChangeRule at a time through changeSettings, then compares the stored rule, the task's own
 * fields and the rule it started from.
 */
import { afterEach, expect, test } from 'vitest'
import { setClock } from '#app/base/clock.ts'
import { ManualClock } from '#app/base/manual-clock.ts'
import { timeZero } from '#app/base/time.ts'
import { DbCalendarEvent } from '#app/data/events/db-calendar-event.ts'
import { RepeatAttribute } from '#app/data/events/repeat/repeat-attribute.ts'
import { deadlineOptions, remindOptions, repeatOptions, titleOfOption } from './calendar-option-event-time.ts'
import {
  changeSettings,
  setEmptyCalendarOptionEventTime,
  setEmptyCalendarOptionRepeat,
  setOfferedEventTime,
  setRepeat,
  type ChangeRule,
} from './task-settings.ts'

// Runs after each test, so that a manual clock set in one isn't still in force in the next.
afterEach(() => setClock())

// The offer is 90 minutes ahead, moved up to a quarter. 10:00:30 gives 11:30:30, whose seconds
// don't count, so 11:30 stands; 10:10 gives 11:40 and so 11:45; 10:30 gives 12:00, a full hour,
// which moves on to 12:15.
test.each([
  ['10:00:30', '11:30'],
  ['10:10:00', '11:45'],
  ['10:15:00', '11:45'],
  ['10:20:00', '12:00'],
  ['10:30:00', '12:15'],
])('at %s the first reminder on offer is at %s', (now, offered) => {
  setClock(new ManualClock(`2026-06-10T${now}`))
  expect(remindOptions()[0]!.time).toBe(`2026-06-10 ${offered}:00.000000`)
})

test('the menus say what they offer', () => {
  setClock(new ManualClock('2026-06-10T10:00'))
  const titles = [remindOptions(), deadlineOptions(), repeatOptions()].map((options) => options.map(titleOfOption))
  expect(titles).toEqual([
    ['今天 11:30 提醒我', '明天  09:00 提醒我', '6月17日 下周三 09:00 提醒我', '自定义'],
    ['无截止日期', '今天 到期', '明天  到期', '下周 6月17日 周三 到期', '自定义'],
    ['每天', '工作日(周一至周五)', '每周', '每月', '每年', '自定义'],
  ])
})

test('what is due tomorrow is due on that day, however late it was chosen', () => {
  setClock(new ManualClock('2026-06-10T23:50'))
  expect(deadlineOptions()[2]!.time).toBe('2026-06-11 00:00:00.000000')
})

/**
 * A fixed date will do: these changes compare the deadline with the reminder, not with the clock.
 * Only isPinToTop depends on the present day, and it isn't checked here.
 */
const tomorrow = '2026-06-11 10:00:00.000000'
const daily = { unit: 'day', value: 1 } as const

// Each row holds a title, the rule before, the change and the fields expected after it. The
// deadline's whole day counts: a reminder at 18:00 on 11 June keeps the deadline of 10:00 that
// day, one on 12 June clears it.
test.each<[string, Partial<RepeatAttribute>, ChangeRule, Partial<RepeatAttribute>]>([
  [
    'a repetition takes the deadline, and the days of the one before',
    { unit: 'month', monthMode: 1, monthWeek: [{ 2: 3 }], deadTime: tomorrow },
    setRepeat({ ...daily, week: [], day: [] }),
    { ...daily, monthMode: undefined, monthWeek: [], deadTime: timeZero },
  ],
  ['a reminder after the deadline', { deadTime: tomorrow }, setOfferedEventTime('2026-06-12 09:00:00.000000'), { deadTime: undefined }],
  ['a reminder on the day itself', { deadTime: tomorrow }, setOfferedEventTime('2026-06-11 18:00:00.000000'), { deadTime: tomorrow }],
  ['no deadline, no repetition', { ...daily, deadTime: timeZero }, setEmptyCalendarOptionEventTime, { unit: 'none', deadTime: undefined }],
  ['no repetition, but the deadline', { ...daily, deadTime: tomorrow }, setEmptyCalendarOptionRepeat, { unit: 'none', deadTime: tomorrow }],
])('%s', (_, before, change, after) => {
  const task = DbCalendarEvent.of({})
  const rule = RepeatAttribute.of(before)
  task.setRepeatAttribute(rule)
  changeSettings(task, change)
  expect(task.getRepeatAttribute()).toMatchObject(after)
  // The task repeats the deadline and the unit in fields of its own, which must agree with its
  // rule. Rows that name no unit expect 'none'.
  expect([task.deadTime, task.repeatUnit]).toEqual([after.deadTime, after.unit ?? 'none'])
  // changeSettings works on a copy, so the rule handed in at first must come out unchanged.
  expect(rule).toMatchObject(before)
})
