/*
 * Says for each of the four ranges what it is called, how the heat map divides it and which dates
 * it covers around a given day.
 */
import type { EnumOf } from '#app/base/enums.ts'
import { add, dayEnd, dayStart, type Day } from '#app/base/time.ts'
import { HeatDimension } from '#app/features/charts/index.ts'
import { month, rangeOf, week, year, type DateRange } from '#app/kit/charts/periods.ts'

export const TimeRange = { day: 'day', week: 'week', month: 'month', year: 'year' } as const
export type TimeRange = EnumOf<typeof TimeRange>

interface Meaning {
  label: string
  dimension: HeatDimension
  /** What its heat map shows. */
  rangeAt(today: Day): DateRange
}

export const timeRanges: Record<TimeRange, Meaning> = {
  day: {
    label: '日',
    dimension: HeatDimension.hour,
    // Thirty days including today: for 2024-05-15 they run from the start of 04-16 to the end of
    // 05-15.
    rangeAt: (today) => ({ start: dayStart(add(today, { days: -29 })), end: dayEnd(today) }),
  },
  week: { label: '周', dimension: HeatDimension.week, rangeAt: (today) => rangeOf(week, today) },
  month: { label: '月', dimension: HeatDimension.month, rangeAt: (today) => rangeOf(month, today) },
  year: { label: '年', dimension: HeatDimension.year, rangeAt: (today) => rangeOf(year, today) },
}
