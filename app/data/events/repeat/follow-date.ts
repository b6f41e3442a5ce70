import { monthDayOf, numberOfDay, weekdayOf } from '#app/base/day-numbers.ts'
import type { Day, WallTime } from '#app/base/time.ts'
import type { RepeatAttribute } from './repeat-attribute.ts'

const partsOf = (time: WallTime | Day) => ({ ...monthDayOf(time), weekday: weekdayOf(numberOfDay(time)) })

const isOnly = (list: readonly number[], value: number) => list.length === 1 && list[0] === value

/** What comes again on the event's own date moves with it; days that were picked otherwise stay. */
export function followDate(rule: RepeatAttribute, before: WallTime | Day, after: WallTime | Day) {
  const [from, to] = [partsOf(before), partsOf(after)]
  if (isOnly(rule.week, from.weekday)) rule.week = [to.weekday]
  if (!isOnly(rule.day, from.day) || (rule.yearMonth ?? from.month) !== from.month) return
  rule.day = [to.day]
  if (rule.yearMonth) rule.yearMonth = to.month
}
