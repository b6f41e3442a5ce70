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

/** The first days of the current period and of those before it, back to two years ago. */
export function periodsUpToToday({ firstDay, lastDay }: Period): Day[] {
  const periods = [firstDay(add(today(), { days: -730 }))]
  while (periods.at(-1)! < firstDay(today())) periods.push(add(lastDay(periods.at(-1)!), { days: 1 }))
  return periods
}
