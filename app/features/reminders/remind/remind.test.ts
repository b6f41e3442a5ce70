/*
 * Tests the reminder dialog's controller by itself, without a page or view. A rule goes in, ticks
 * are read as labels from the current options, and the result is compared with the rule. One test
 * checks that rules survive the round trip, the other that ticks reach a copy and leave the given
 * rule alone.
 */
import { expect, test } from 'vitest'
import { RepeatAttribute } from '#app/data/events/repeat/repeat-attribute.ts'
import { RemindDialogController } from './remind-dialog-controller.ts'

const hour = 3_600_000

function open(rule: Partial<RepeatAttribute>) {
  const controller = new RemindDialogController()
  // Called directly instead of through `onInit`, so the controller needs no arguments.
  controller.initFromRepeatAttribute(RepeatAttribute.of(rule))
  return controller
}

const ticked = ({ options }: RemindDialogController) => options.filter(({ selected }) => selected).map(({ label }) => label)
/**
 * Looked up anew for each press, because changes replace the option objects and `toggleOption`
 * goes by identity.
 */
const row = ({ options }: RemindDialogController, label: string) => options.find((option) => option.label === label)!

test.each<[Partial<RepeatAttribute>, string[]]>([
  [{}, ['无']],
  [{ specificRemindTimes: [{ hour: 9, minute: 0 }] }, ['当天(9:00)']],
  [{ specificRemindTimes: [{ hour: 7, minute: 30 }], advanceRemindTime: [105 * hour, 14 * 24 * hour + 10 * hour] }, ['当天(07:30)', '提前 4 天(09:00)', '提前 2 周(10:00)']],
  [{ advanceRemindTime: [hour / 3, 9 * hour], eventTime: '2026-06-12 20:00:00.000000' }, ['提前 20 分钟(19:40)', '提前 9 小时(11:00)']],
])('%o is shown as %j, and comes back as it was', (rule, labels) => {
  const controller = open(rule)
  expect(ticked(controller)).toEqual(labels)
  // The rule is spread last, so its own lists override the empty ones: what it gives must come
  // back, and what it leaves out must be empty.
  expect(controller.getResult()).toMatchObject({ advanceRemindTime: [], specificRemindTimes: [], ...rule })
})

test('what is ticked is written into a copy; "无" stands for nothing', () => {
  const rule = RepeatAttribute.of({ unit: 'week', week: [5] })
  const controller = open(rule)
  controller.toggleOption(row(controller, '提前 5 分钟'))
  controller.addCustomRemind('day', 0, { hour: 14, minute: 0 })
  controller.addCustomRemind('day', 1, { hour: 9, minute: 0 })
  controller.addCustomRemind('week', 3, { hour: 0, minute: 0 })
  // One day at 9:00 ticks the built-in option where it stands; the other two are new and follow in
  // the order they were added.
  expect(ticked(controller)).toEqual(['提前 5 分钟', '提前 1 天(9:00)', '当天(14:00)', '提前 3 周(09:00)'])
  const result = controller.getResult()
  expect(result).toMatchObject({ unit: 'week', week: [5], specificRemindTimes: [{ hour: 14, minute: 0 }] })
  // In the order of the list: 5 minutes, then 24 + 9 hours, then three weeks with midnight taken
  // as 9:00.
  expect(result.advanceRemindTime).toEqual([300_000, 33 * hour, 513 * hour])
  expect(rule.advanceRemindTime).toEqual([])
  controller.toggleOption(row(controller, '无'))
  expect(controller.getResult()).toMatchObject({ advanceRemindTime: [], specificRemindTimes: [] })
})
