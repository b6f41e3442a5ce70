import { toFormat, weekString } from '#app/base/date-texts.ts'
import { add, daysBetween, type Day } from '#app/base/time.ts'
import { month, periodsBetween } from '#app/kit/charts/periods.ts'

export type AnalysisTimeRange = 'week' | 'month' | 'year' | 'custom'

export type Days = readonly [first: Day, last: Day]

export interface Trend {
  points: TrendPoint[]
  /** So many points at most are seen at once. */
  visiblePointCount: number
}

interface TrendPoint {
  day: Day
  name: string
  /** Of this day and those after it, up to the next point. */
  sum: number
}

const everyDays = (length: number, [first, last]: Days) =>
  Array.from({ length: Math.floor(daysBetween(first, last) / length) + 1 }, (_, index) => add(first, { days: index * length }))

const steps = {
  day: { pointsOf: (days: Days) => everyDays(1, days), pattern: 'd' },
  week: { pointsOf: (days: Days) => everyDays(7, days), pattern: 'M.d' },
  month: { pointsOf: ([first, last]: Days) => periodsBetween(month, first, last), pattern: 'M月' },
}

function stepOf(range: AnalysisTimeRange, [first, last]: Days) {
  const length = daysBetween(first, last)
  if (range === 'year' || length > 90) return 'month'
  return range === 'custom' && length > 14 ? 'week' : 'day'
}

function nameOf(day: Day, range: AnalysisTimeRange, pattern: string) {
  if (range === 'week') return weekString(day)
  return toFormat(day, range === 'year' ? 'M' : pattern)
}

/** Each day's sum goes to the last point up to it. A range of the user's own always has a point at its end. */
export function trendOf(range: AnalysisTimeRange, days: Days, sums: ReadonlyMap<Day, number>): Trend {
  const step = stepOf(range, days)
  const { pointsOf, pattern } = steps[step]
  const last = range === 'custom' ? [days[1]] : []
  const points = [...new Set([...pointsOf(days), ...last])].map((day) => ({ day, name: nameOf(day, range, pattern), sum: 0 }))
  for (const [day, sum] of sums) points.findLast((point) => point.day <= day)!.sum += sum
  return { points, visiblePointCount: step === 'month' ? points.length : Math.min(points.length, 10) }
}
