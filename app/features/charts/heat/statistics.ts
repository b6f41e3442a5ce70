import { add, dayOf, toEpoch, type Day, type WallTime } from '#app/base/time.ts'

/** How often something was recorded. Only days with records have an entry. */
export interface MonthlyStatistics {
  totalCount: number
  dailyCounts: ReadonlyMap<Day, number>
  maxConsecutiveDays: number
  /** Up to now. */
  lastRecordDate?: WallTime
  /** The rest is there when hours are asked for. */
  hourlyData?: ReadonlyMap<Day, HourlyDataItem>
  lastRecordTime?: WallTime
  /** Whole minutes between the records of today. */
  averageIntervalTime?: number
}

export interface HourlyDataItem {
  /** The first hour of two → records in them; only where there are any. */
  hourCounts: ReadonlyMap<number, number>
}

/** Records by the beginning of their time, "2024-05-03" or "2024-05-03 08"; some may have no time. */
type TimeCounts = ReadonlyMap<WallTime | undefined, number>

export const noStatistics: MonthlyStatistics = { totalCount: 0, dailyCounts: new Map(), maxConsecutiveDays: 0 }

export function countDays(counts: TimeCounts): MonthlyStatistics {
  const dailyCounts = addUp(timed(counts), dayOf)
  const totalCount = [...counts.values()].reduce((sum, count) => sum + count, 0)
  return { totalCount, dailyCounts, maxConsecutiveDays: longestStreak([...dailyCounts.keys()]) }
}

export function countHours(counts: TimeCounts) {
  const days = Map.groupBy(timed(counts), ([hour]) => dayOf(hour))
  return new Map([...days].map(([day, hours]) => [day, { hourCounts: addUp(hours, slotOf) }]))
}

const slotOf = (time: WallTime) => Math.floor(Number(time.slice(11, 13)) / 2) * 2

const timed = (counts: TimeCounts) => [...counts].filter((entry): entry is [WallTime, number] => entry[0] !== undefined)

function addUp<Key>(counts: Iterable<[WallTime, number]>, keyOf: (time: WallTime) => Key) {
  const sums = new Map<Key, number>()
  for (const [time, count] of counts) sums.set(keyOf(time), (sums.get(keyOf(time)) ?? 0) + count)
  return sums
}

function longestStreak(days: Day[]) {
  let longest = 0
  let length = 0
  let next: Day | undefined
  for (const day of days.sort()) {
    length = day === next ? length + 1 : 1
    longest = Math.max(longest, length)
    next = add(day, { days: 1 })
  }
  return longest
}

/** In whole minutes, as they really passed; nothing for a single time. */
export function averageInterval(times: readonly WallTime[]): number | undefined {
  const moments = times.map(toEpoch).sort((one, other) => one - other)
  const gaps = moments.slice(1).map((moment, index) => Math.trunc((moment - moments[index]!) / 60_000))
  return gaps.length ? Math.trunc(gaps.reduce((sum, gap) => sum + gap, 0) / gaps.length) : undefined
}
