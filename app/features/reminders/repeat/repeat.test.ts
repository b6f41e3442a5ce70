/*
 * Checks the repeat dialog's controller from a rule to the rule it answers with, for ready-made
 * options as well as patterns built by hand. All cases start from one fixed Friday, from which the
 * expected weekday, day and month follow.
 */
import { expect, test } from 'vitest'
import { MonthMode, RepeatAttribute } from '#app/data/events/repeat/repeat-attribute.ts'
import { RepeatUnit } from '#app/data/events/repeat/repeat-unit.ts'
import { RemindRepeatDialogController } from './remind-repeat-dialog-controller.ts'
import type { RepeatPattern } from './repeat-pattern.ts'

/**
 * The source of `week: [5]`, `day: [15]` and `yearMonth: 3` in the cases below.
 */
const friday = '2024-03-15 10:00:00.000000'

function open(rule: Partial<RepeatAttribute> = {}) {
  const controller = new RemindRepeatDialogController()
  controller.initFromRepeatAttribute(RepeatAttribute.of(rule), friday)
  const choose = (label: string) => controller.selectOption(controller.options.find((option) => option.label === label)!)
  return { controller, choose }
}

// `toMatchObject` looks only at the fields named here, so leftovers of the earlier weekly rule
// don't count. The earlier value of 3 has to give way to 1.
test.each([
  ['每周五', { unit: 'week', value: 1, week: [5] }],
  ['每月15日', { unit: 'month', value: 1, monthMode: 0, day: [15] }],
  ['每年3月15日', { unit: 'year', value: 1, yearMode: 0, yearMonth: 3, day: [15] }],
  ['工作日（周一至周五）', { unit: 'workDay', value: 1 }],
  ['无', { unit: 'none' }],
])('%s, also after another pattern', (label, expected) => {
  const { controller, choose } = open({ unit: 'week', value: 3, week: [1], eventTime: friday })
  choose(label)
  expect(controller.repeatAttribute).toMatchObject({ ...expected, eventTime: friday })
})

// The first half is changed in the pattern, the second is expected in the rule. What a row leaves
// out of its change comes from the date, such as month 3 and day 15 for the bare year.
test.each<[Partial<RepeatPattern>, Partial<RepeatAttribute>]>([
  [{ customUnit: 'month', monthMode: 1, weekOfMonth: -1, weekdayOfMonth: 5 }, { unit: 'month', monthMode: 1, monthWeek: [{ '-1': 5 }] }],
  [{ customUnit: 'month', monthMode: 2, monthWorkDay: 0 }, { monthMode: 2, workdayPosition: 0 }],
  [{ customUnit: 'year', yearMode: 1, yearMonth: 5, yearWeekNumber: 2, yearWeekday: 7 }, { yearMode: 1, yearMonth: 5, yearWeekNumber: 2, yearWeek: 7 }],
  [{ customUnit: 'year' }, { yearMonth: 3, day: [15] }],
  [{ customUnit: 'week', interval: 2, skipWeekends: true }, { value: 2, week: [5], skipWorkDay: true }],
])('a pattern of its own is written, stored and shown again: %o', (change, expected) => {
  const { controller } = open()
  const rule = controller.usePattern({ ...controller.pattern, ...change })
  expect(rule).toMatchObject(expected)
  // A second controller reads the rule after its way through JSON, so a field that is lost in
  // storing fails here even if it was written well.
  expect(open(RepeatAttribute.fromJson(rule.toJson())).controller.pattern).toMatchObject(change)
})

test('a Sunday that is asked for comes, though weekends were left out before', () => {
  const { controller } = open({ unit: 'day', skipWorkDay: true })
  // The pattern still carries `skipWeekends: true` from the daily rule. By weekday the flag has to
  // be written as false, since leaving it alone would drop each Sunday.
  const sundays = { customUnit: RepeatUnit.month, monthMode: MonthMode.byWeekday, weekOfMonth: 1, weekdayOfMonth: 7 }
  expect(controller.usePattern({ ...controller.pattern, ...sundays }).skipWorkDay).toBe(false)
})
