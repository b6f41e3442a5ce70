import { shownToday } from '#app/base/shown-today.ts'
import { add, dayEnd, dayStart, mondayOf, monthEnd, monthStart, sundayOf, today, type Day, type WallTime } from '#app/base/time.ts'

/** Both ends belong to it. */
export interface DateRange {
  start: WallTime
  end: WallTime
}

export interface Period {
  firstDay(time: WallTime | Day): Day
  lastDay(time: WallTime | Day): Day
}

export const week: Period = { firstDay: mondayOf, lastDay: sundayOf }
export const month: Period = { firstDay: monthStart, lastDay: monthEnd }
export const year: Period = {
  firstDay: (time) => `${time.slice(0, 4)}-01-01`,
  lastDay: (time) => `${time.slice(0, 4)}-12-31`,
}

export const rangeOf = ({ firstDay, lastDay }: Period, time: WallTime | Day = today()): DateRange => ({
  start: dayStart(firstDay(time)),
  end: dayEnd(lastDay(time)),
})

/** The first days of all periods from the one with the first day to the one with the last. */
export function periodsBetween({ firstDay, lastDay }: Period, first: Day, last: Day): Day[] {
  const periods = [firstDay(first)]
  while (periods.at(-1)! < firstDay(last)) periods.push(add(lastDay(periods.at(-1)!), { days: 1 }))
  return periods
}

/** Back to two years ago. */
export const periodsUpToToday = (period: Period) => periodsBetween(period, add(shownToday(), { days: -730 }), shownToday())
