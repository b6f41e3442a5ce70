import { atTimeOfDay, getTimeOfDay, type TimeOfDay } from '#app/base/time-of-day.ts'
import { add, dayStart, now, timeZero, today, type WallTime } from '#app/base/time.ts'
import { morning, RepeatAttribute } from '#app/data/events/repeat/repeat-attribute.ts'
import { AlertTitleType, getAlertTitle } from '#app/data/events/repeat/repeat-titles.ts'
import { RepeatUnit } from '#app/data/events/repeat/repeat-unit.ts'

/** One entry of a menu of reminders, deadlines or repetitions. */
export interface CalendarOptionEventTime {
  type: AlertTitleType
  icon: string
  /** Without a time, the user chooses his own. */
  time?: WallTime
  unit: RepeatUnit
}

const { none, day, workDay, week, month, year, custom } = RepeatUnit

const timeOption = (type: AlertTitleType, icon: string, time?: WallTime): CalendarOptionEventTime => ({
  type,
  icon,
  time,
  unit: none,
})

/** The times count from the moment in which the menu opens. */
export function remindOptions(): CalendarOptionEventTime[] {
  const option = (icon: string, time?: WallTime) => timeOption(AlertTitleType.eventTime, icon, time)
  const onDay = (days: number, time: TimeOfDay) => atTimeOfDay(add(now(), { days }), time)
  return [
    option('today', toNextQuarter(add(now(), { minutes: 90 }))),
    option('date_range', onDay(1, morning)),
    option('next_week', onDay(7, morning)),
    option('calendar_month'),
  ]
}

/** Whole days: the phone rings in the morning, not at the time of day at which somebody chose them. */
export function deadlineOptions(): CalendarOptionEventTime[] {
  const option = (icon: string, time?: WallTime) => timeOption(AlertTitleType.deadTime, icon, time)
  const inDays = (days: number) => dayStart(add(today(), { days }))
  return [
    option('event_busy', timeZero),
    option('today', inDays(0)),
    option('date_range', inDays(1)),
    option('next_week', inDays(7)),
    option('calendar_month'),
  ]
}

export const repeatOptions = (): CalendarOptionEventTime[] =>
  [
    { unit: day, icon: 'calendar_view_day' },
    { unit: workDay, icon: 'work' },
    { unit: week, icon: 'calendar_view_week' },
    { unit: month, icon: 'calendar_view_month' },
    { unit: year, icon: 'event_repeat' },
    { unit: custom, icon: 'dashboard_customize' },
  ].map((option) => ({ type: AlertTitleType.repeatInterval, ...option }))

export function titleOfOption({ type, time, unit }: CalendarOptionEventTime) {
  const times = type === AlertTitleType.deadTime ? { deadTime: time } : { eventTime: time }
  return getAlertTitle(RepeatAttribute.of({ unit, ...times }), type) || '自定义'
}

/** A full hour becomes a quarter past. */
function toNextQuarter(time: WallTime) {
  const { hour, minute } = getTimeOfDay(time)
  return add(atTimeOfDay(time, { hour, minute: 0 }), { minutes: Math.max(Math.ceil(minute / 15), 1) * 15 })
}
