import { dayOfNumber, numberOfDay, weekdayOf } from '#app/base/day-numbers.ts'
import { atTimeOfDay, getTimeOfDay, type TimeOfDay } from '#app/base/time-of-day.ts'
import { add, dayEnd, dayOf, type Day, type WallTime } from '#app/base/time.ts'
import { hasTimeOfDay, morning, type RepeatAttribute } from './repeat-attribute.ts'
import { repeatDays } from './repeat-days.ts'
import { RepeatUnit } from './repeat-unit.ts'

/** What a repetition depends on besides its rule. */
export interface Surroundings {
  /** The user's own times for what has none. */
  defaultTimes: readonly TimeOfDay[]
  isHoliday(day: Day): boolean
}

/** The first and the last moment that count. */
export interface Span {
  from: WallTime
  to: WallTime
}

/** Counting starts with the event's own date, else with the day on which it was written. */
export interface Placed {
  eventTime?: WallTime
  createdAt?: WallTime
}

/** Minutes after learning: 5, 30, then 12 hours, 1, 2, 4, 7 and 15 days. */
const reviews = [5, 30, 720, 1440, 2880, 5760, 10080, 21600]

/** How long after its start an hourly rule, or one by minutes, comes again; an endless interval is merely long. */
const shortSteps = ({ interval }: RepeatAttribute) =>
  [0, 1, 2, 3, 4, 5, 6].map((step) => 1 + Math.min(interval * step, 1_000_000))

/** The times within the span at which the event takes place, in order, each once. */
export function getPeriodic(rule: RepeatAttribute, event: Placed, span: Span, around: Surroundings): WallTime[] {
  const own = rule.eventTime ?? event.eventTime
  const ownTimes = own ? timesOn(own, own, rule, around) : []
  const times = rule.unit === RepeatUnit.none ? deadlines(rule, around) : repeatedTimes(rule, event, span, around)
  return [...new Set([...ownTimes, ...times])]
    .filter((time) => time >= span.from && time <= span.to && !isOver(rule, time))
    .filter((time) => !isSkipped(rule, time, around) && (!isForWorkdays(rule) || isWorkday(time, around)))
    .sort()
}

const isForWorkdays = ({ unit }: RepeatAttribute) =>
  unit === RepeatUnit.workDay || unit === RepeatUnit.statutoryWorkDay

const isWeekend = (time: WallTime) => weekdayOf(numberOfDay(time)) > 5

const isWorkday = (time: WallTime, around: Surroundings) => !isWeekend(time) && !around.isHoliday(dayOf(time))

/** Whether the rule leaves out the day of this time. */
export function isSkipped(rule: RepeatAttribute, time: WallTime, around: Surroundings) {
  if (rule.unit === RepeatUnit.none) return false
  return Boolean((rule.skipWorkDay && isWeekend(time)) || (rule.skipStatutoryHolidays && around.isHoliday(dayOf(time))))
}

/** A day as the end counts as a whole. */
function isOver(rule: RepeatAttribute, time: WallTime) {
  if (rule.unit === RepeatUnit.none || rule.isEmptyDeadTime()) return false
  return time > (hasTimeOfDay(rule.deadTime) ? rule.deadTime! : dayEnd(rule.deadTime!))
}

function deadlines(rule: RepeatAttribute, around: Surroundings) {
  return rule.isEmptyDeadTime() ? [] : timesOn(rule.deadTime!, rule.deadTime, rule, around)
}

/** The day at the time of day of `source`, or at the default times where that has none. */
function timesOn(day: Day | WallTime, source: WallTime | undefined, rule: RepeatAttribute, around: Surroundings) {
  const defaults = rule.periodicTimeOfDay ? [rule.periodicTimeOfDay] : around.defaultTimes
  const times = hasTimeOfDay(source) ? [getTimeOfDay(source!)] : defaults.length ? defaults : [morning]
  return times.map((time) => atTimeOfDay(day, time))
}

function repeatedTimes(rule: RepeatAttribute, event: Placed, span: Span, around: Surroundings): WallTime[] {
  const source = rule.eventTime ?? event.eventTime
  const first = event.eventTime ?? source ?? event.createdAt ?? span.from
  const [start] = timesOn(first, source, rule, around) as [WallTime]
  switch (rule.unit) {
    case RepeatUnit.hour:
      return shortSteps(rule).map((hours) => add(start, { hours }))
    case RepeatUnit.minute:
      return shortSteps(rule).map((minutes) => add(start, { minutes }))
    case RepeatUnit.ebbinghaus:
      return reviews.map((minutes) => afterSleep(add(learnedAt(first, source, event), { minutes })))
  }
  return repeatDays(rule, dayOf(first), { from: numberOfDay(span.from), to: numberOfDay(span.to) })
    .map(dayOfNumber)
    .flatMap((day) => timesOn(day, source, rule, around))
}

/** Without a time of day it was learned when it was written down: the first reviews follow within the hour. */
const learnedAt = (first: WallTime, source: WallTime | undefined, { createdAt = first }: Placed) =>
  atTimeOfDay(first, getTimeOfDay(hasTimeOfDay(source) ? source! : createdAt))

/** Nobody learns at night. */
function afterSleep(time: WallTime): WallTime {
  const { hour } = getTimeOfDay(time)
  if (hour >= 22) return atTimeOfDay(add(dayOf(time), { days: 1 }), morning)
  return hour < 8 ? atTimeOfDay(time, morning) : time
}
