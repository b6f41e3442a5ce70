/*
 * Describes the server's events as forms that check and convert JSON in both directions. Small
 * forms nest into larger ones up to the event, whose read and write run through all of them. Each
 * form shares its name with the type derived from it, so a changed field changes both the
 * conversion and the type. Choices that are not known fall back to a default, while a missing
 * required field throws a TypeError.
 */
import type { EnumOf } from '#app/base/enums.ts'
import { flag, integer, listOf, loose, oneOf, optional, record, text, textual, time, type JsonForm, type ValueOf } from '#app/base/json-form.ts'
import { toList } from '#app/base/json.ts'
import { now, type WallTime } from '#app/base/time.ts'

// An event as the server describes it in the tasks that it hands out; events of calendars have a rule of their own.

export const CalendarUnit = { minutes: 'minutes', hours: 'hours', days: 'days', weeks: 'weeks' } as const
export type CalendarUnit = EnumOf<typeof CalendarUnit>

export const RecurFrequency = {
  daily: 'daily',
  weekly: 'weekly',
  monthly: 'monthly',
  yearly: 'yearly',
  custom: 'custom',
} as const
export type RecurFrequency = EnumOf<typeof RecurFrequency>

export const CalendarWeekDay = {
  SUN: 'sun',
  MON: 'mon',
  TUE: 'tue',
  WED: 'wed',
  THU: 'thu',
  FRI: 'fri',
  SAT: 'sat',
} as const
export type CalendarWeekDay = EnumOf<typeof CalendarWeekDay>

export const CalendarWorkdayPosition = { first: 'first', last: 'last' } as const
export type CalendarWorkdayPosition = EnumOf<typeof CalendarWorkdayPosition>

export const CalendarTimeDay = record({ hour: integer, minute: integer })
export type CalendarTimeDay = ValueOf<typeof CalendarTimeDay>

/**
 * No part is required, so a reader must cope with each being absent: a start may carry date_time
 * and time_of_day while the end has only a date.
 */
export const CalendarTime = record({ dateTime: optional(time), date: optional(text), timeOfDay: optional(CalendarTimeDay) })
export type CalendarTime = ValueOf<typeof CalendarTime>

export const CalendarTimeConfig = record({ start: CalendarTime, end: CalendarTime, isAllDay: flag })
export type CalendarTimeConfig = ValueOf<typeof CalendarTimeConfig>

export const CalendarEndCondition = record({ endDate: optional(time), count: optional(integer) })
export type CalendarEndCondition = ValueOf<typeof CalendarEndCondition>

export const CalendarWorkdayRule = record({ position: oneOf(CalendarWorkdayPosition, 'first') })
export type CalendarWorkdayRule = ValueOf<typeof CalendarWorkdayRule>

export const CalendarSkipRules = record({ skipHolidays: flag, skipWeekends: flag })
export type CalendarSkipRules = ValueOf<typeof CalendarSkipRules>

/**
 * An unknown weekday becomes Monday instead of being dropped: ["sun", "holiday"] reads as ["sun",
 * "mon"]. The interval and skipRules have no fallback, so a rule without skip_rules is refused.
 */
export const CalendarRecurRule = record({
  frequency: oneOf(RecurFrequency, 'daily'),
  interval: integer,
  endCondition: optional(CalendarEndCondition),
  weekDays: optional(listOf(oneOf(CalendarWeekDay, 'mon'))),
  monthDays: optional(listOf(integer)),
  months: optional(listOf(integer)),
  positions: optional(listOf(integer)),
  workdayRule: optional(CalendarWorkdayRule),
  skipRules: CalendarSkipRules,
})
export type CalendarRecurRule = ValueOf<typeof CalendarRecurRule>

/**
 * An unknown unit counts as days, so a value of 5 then means five days.
 */
export const CalendarDuration = record({ value: integer, unit: oneOf(CalendarUnit, 'days') })
export type CalendarDuration = ValueOf<typeof CalendarDuration>

/** A missing one is the moment of reading. */
const timeOrNow: JsonForm<WallTime> = { ...time, read: (value) => optional(time).read(value) ?? now() }

/**
 * Without a time, two readings of the same JSON can differ; writing the value puts the moment of
 * the first reading into it.
 */
export const CalendarTimePoint = record({ time: timeOrNow, timeZone: text })
export type CalendarTimePoint = ValueOf<typeof CalendarTimePoint>

export const CalendarReminder = record({ beforeEvent: optional(CalendarDuration), timePoint: optional(CalendarTimePoint) })
export type CalendarReminder = ValueOf<typeof CalendarReminder>

/** A list may come as its JSON text, or not at all. */
const reminders: JsonForm<CalendarReminder[]> = {
  ...listOf(CalendarReminder),
  // Only reading is replaced, so a list that came as text is written as a list, and an absent one
  // as [].
  read: (value) => toList(value, CalendarReminder.read),
}

export const CalendarRemindConfig = record({
  defaultReminders: reminders,
  customReminders: reminders,
  isContinuous: flag,
  repeatInterval: loose(CalendarDuration),
})
export type CalendarRemindConfig = ValueOf<typeof CalendarRemindConfig>

/**
 * remindConfig may arrive as JSON text, but timeConfig must be there at all.
 */
export const CalendarEvent = record({
  id: text,
  title: text,
  description: text,
  timeConfig: textual(CalendarTimeConfig),
  recurConfig: loose(CalendarRecurRule),
  remindConfig: loose(CalendarRemindConfig),
})
export type CalendarEvent = ValueOf<typeof CalendarEvent>
