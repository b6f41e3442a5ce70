import { add, daysBetween, type Day } from '#app/base/time.ts'
import type { Cycle } from './cycle.ts'

/** One cycle, from the first day of its period to that of the next. */
interface PastCycle {
  start: Day
  periodDays: number
  cycleDays: number
}

/** The latest cycle beside the one before, and all of them on average. */
export interface CycleSummary {
  latestStart: Day
  averagePeriodDays: number
  averageCycleDays: number
  /** How many days more than last time; 0 without a last time. */
  morePeriodDays: number
  moreCycleDays: number
  /** How many days later than expected the latest period began. */
  daysLater: number
  /** The first and last day of the latest cycle's fertile window. */
  fertileDays: [Day, Day]
}

export function summaryOf(cycle: Cycle): CycleSummary | undefined {
  const cycles = cycle.starts.map((start, index) => readCycle(cycle, start, cycle.starts[index - 1]))
  const [latest, previous] = cycles
  if (!latest) return undefined
  const ovulation = add(latest.start, { days: latest.cycleDays - 14 })
  return {
    latestStart: latest.start,
    averagePeriodDays: average(cycles.map(({ periodDays }) => periodDays)),
    averageCycleDays: average(cycles.map(({ cycleDays }) => cycleDays)),
    morePeriodDays: previous ? latest.periodDays - previous.periodDays : 0,
    moreCycleDays: previous ? latest.cycleDays - previous.cycleDays : 0,
    daysLater: previous ? previous.cycleDays - cycle.cycleDays : 0,
    fertileDays: [add(ovulation, { days: -5 }), add(ovulation, { days: 4 })],
  }
}

/** What isn't over or wasn't marked counts as long as usual. */
function readCycle(cycle: Cycle, start: Day, next?: Day): PastCycle {
  const end = cycle.ends.find((day) => day >= start && (next ? day < next : day <= cycle.today))
  return {
    start,
    periodDays: end ? daysBetween(start, end) + 1 : cycle.periodDays,
    cycleDays: next ? daysBetween(start, next) : cycle.cycleDays,
  }
}

const average = (values: readonly number[]) => Math.round(values.reduce((sum, value) => sum + value, 0) / values.length)
