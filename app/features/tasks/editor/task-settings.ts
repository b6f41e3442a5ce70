import { dayEnd, isToday, timeZero, type WallTime } from '#app/base/time.ts'
import type { DbCalendarEvent } from '#app/data/events/db-calendar-event.ts'
import { CalendarEventAttr } from '#app/data/events/countdown-event.ts'
import { RepeatAttribute } from '#app/data/events/repeat/repeat-attribute.ts'

/** One decision of the user. It is made on the rule that the task has by then, whoever else has changed that. */
export type ChangeRule = (rule: RepeatAttribute) => void

/** What the custom repeat sheet asks for. */
export type RepeatChoice = Pick<RepeatAttribute, 'unit' | 'value' | 'week' | 'day'>

export const setEventTime = (eventTime: WallTime | undefined): ChangeRule => (rule) => void Object.assign(rule, { eventTime })

/** A deadline that has passed by the day of the reminder means nothing any more. */
export const setOfferedEventTime = (eventTime: WallTime): ChangeRule => (rule) => {
  const isOver = rule.deadTime && dayEnd(rule.deadTime) < eventTime
  Object.assign(rule, { eventTime, deadTime: isOver ? undefined : rule.deadTime })
}

export const setDeadTime = (deadTime: WallTime): ChangeRule => (rule) => void Object.assign(rule, { deadTime })

/** A repetition goes on until a deadline is chosen anew. */
export const setRepeat = (choice: RepeatChoice): ChangeRule => (rule) => {
  rule.setRepeatEmpty()
  Object.assign(rule, { ...choice, monthMode: undefined, yearMode: undefined, deadTime: timeZero })
}

export const setEmptyCalendarOptionEventRemindTime = setEventTime(undefined)
export const setEmptyCalendarOptionRepeat: ChangeRule = (rule) => rule.setRepeatEmpty()

/** What has no deadline doesn't repeat either. */
export const setEmptyCalendarOptionEventTime: ChangeRule = (rule) => {
  rule.deadTime = undefined
  rule.setRepeatEmpty()
}

/** A task may have its dates without a rule. */
export const ruleOf = (task: DbCalendarEvent) =>
  task.findAttr(RepeatAttribute, CalendarEventAttr.repeatInterval) ??
  RepeatAttribute.of({ eventTime: task.eventTime, deadTime: task.deadTime, unit: task.repeatUnit })

/** Fails, rather than lose it, when the task's rule can't be read. */
export function changeSettings(task: DbCalendarEvent, change: ChangeRule) {
  const rule = (task.getAttr(CalendarEventAttr.repeatInterval, RepeatAttribute) ?? ruleOf(task)).copy()
  change(rule)
  saveToEvent(task, rule)
}

/** Writes the settings into the task. The rule becomes the task's own. */
export function saveToEvent(task: DbCalendarEvent, rule: RepeatAttribute) {
  const { deadTime, eventTime, unit: repeatUnit } = rule
  Object.assign(task, { deadTime, eventTime, repeatUnit, isPinToTop: deadTime && isToday(deadTime) ? 0 : undefined })
  task.setRepeatAttribute(rule)
}
