import { dayNumber, dayOfNumber, findNthWeekday, monthDayOf, numberOfDay, weekdayOf } from '#app/base/day-numbers.ts'
import type { Day } from '#app/base/time.ts'
import { MonthMode, type RepeatAttribute } from './repeat-attribute.ts'
import { RepeatUnit } from './repeat-unit.ts'

/** Days as numbers, the last one included. */
interface DaySpan {
  from: number
  to: number
}

/** From the event's own day on; the counting is in phase with it, however late the span is. */
type Pattern = (rule: RepeatAttribute, own: Day, span: DaySpan) => number[]

const patterns: Partial<Record<RepeatUnit, Pattern>> = {
  [RepeatUnit.day]: ({ interval }, own, span) => steps(numberOfDay(own), interval, span),
  [RepeatUnit.workDay]: ({ interval }, own, span) => steps(numberOfDay(own), interval, span),
  [RepeatUnit.statutoryWorkDay]: (_, own, span) => steps(numberOfDay(own), 1, span),
  [RepeatUnit.week]: daysOfWeeks,
  [RepeatUnit.month]: daysOfMonths,
  [RepeatUnit.year]: daysOfYears,
}

/** The days within the span on which the event takes place again, in order; days off are still among them. */
export function repeatDays(rule: RepeatAttribute, own: Day, span: DaySpan) {
  const first = Math.max(numberOfDay(own), span.from)
  const days = patterns[rule.unit]?.(rule, own, { from: first, to: span.to }) ?? []
  return [...new Set(days)].filter((day) => day >= first && day <= span.to).sort((one, other) => one - other)
}

const isWeekday = (day: number) => weekdayOf(day) <= 5

/** Those of `first`, `first + interval` … that lie in the span, and the one before it: that may reach into it. */
function steps(first: number, interval: number, { from, to }: DaySpan) {
  const found: number[] = []
  const skipped = Math.max(Math.floor((from - first) / interval), 0)
  for (let step = first + skipped * interval; step <= to; step += interval) found.push(step)
  return found
}

function daysOfWeeks({ interval, week }: RepeatAttribute, own: Day, span: DaySpan) {
  const ownDay = numberOfDay(own)
  const weekday = weekdayOf(ownDay)
  const mondays = steps(ownDay - weekday + 1, 7 * interval, span)
  return mondays.flatMap((monday) => (week.length ? week : [weekday]).map((weekday) => monday + weekday - 1))
}

function daysOfMonths(rule: RepeatAttribute, own: Day, span: DaySpan) {
  const { day } = monthDayOf(own)
  // The fifth weekday of a short month lies in the next one.
  const months = steps(monthOf(numberOfDay(own)), rule.interval, { from: monthOf(span.from) - 1, to: monthOf(span.to) })
  return months.flatMap((month) => daysOfMonth(rule, Math.floor(month / 12), (month % 12) + 1, day))
}

function daysOfMonth(rule: RepeatAttribute, year: number, month: number, ownDay: number): number[] {
  const last = dayNumber(year, month + 1, 0)
  if (rule.isMonthByWeekday) return nthWeekdays(rule, year, month)
  if (rule.monthMode === MonthMode.byWorkday) return [workdayOf(year, month, rule.workdayPosition === 1)]
  return (rule.day.length ? rule.day : [ownDay]).map((day) => Math.min(dayNumber(year, month, day), last))
}

const nthWeekdays = ({ monthWeek }: RepeatAttribute, year: number, month: number) =>
  monthWeek.flatMap((entry) =>
    Object.entries(entry).map(([nth, weekday]) => findNthWeekday(year, month, Number(nth), weekday)),
  )

function workdayOf(year: number, month: number, isFirst: boolean) {
  const days = [1, 2, 3].map((day) => (isFirst ? dayNumber(year, month, day) : dayNumber(year, month + 1, 1 - day)))
  return days.find(isWeekday)!
}

function daysOfYears(rule: RepeatAttribute, own: Day, span: DaySpan) {
  const { year, month, day } = monthDayOf(own)
  const { yearMonth = month, yearWeekNumber, yearWeek } = rule
  const years = steps(year, rule.interval, { from: yearOf(span.from) - 1, to: yearOf(span.to) })
  if (!rule.isYearByWeekday)
    return years.flatMap((year) => (rule.day.length ? rule.day : [day]).map((day) => dayNumber(year, yearMonth, day)))
  if (yearWeekNumber === undefined || yearWeek === undefined) return []
  return years.map((year) => findNthWeekday(year, yearMonth, yearWeekNumber, yearWeek))
}

const yearOf = (day: number) => monthDayOf(dayOfNumber(day)).year

/** Months as one running number. */
function monthOf(number: number) {
  const { year, month } = monthDayOf(dayOfNumber(number))
  return year * 12 + month - 1
}
