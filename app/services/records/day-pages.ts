import { clock } from '#app/base/clock.ts'
import { atTimeOfDay, type TimeOfDay } from '#app/base/time-of-day.ts'
import { add, dayOf, now, today, type Day, type WallTime } from '#app/base/time.ts'
import { userSettings } from '#app/services/settings/user-settings.ts'

/** For those who go to bed late, a day lasts until this time of the next one: "04:00". */
const endOfDay = () => userSettings.endOfDayTime?.slice(11, 16) ?? '00:00'

/** The day on whose page of the timeline a time stands. What belongs to a date alone, as a diary does, doesn't ask. */
export const pageOf = (time: WallTime): Day =>
  time.slice(11, 16) < endOfDay() ? add(dayOf(time), { days: -1 }) : dayOf(time)

/** The day that is still going on. */
export const currentDay = (): Day => pageOf(now())

/**
 * The last day whose page can be opened: tomorrow from noon in Greenwich on, which is the evening in China. Whoever is
 * abroad so finds the current day of the family at home, whatever his phone shows.
 */
export function lastOpenDay(): Day {
  const halfDay = 43_200_000
  const day = dayOf(Temporal.Instant.fromEpochMilliseconds(Math.floor(clock.now()) + halfDay).toString())
  return day > today() ? day : today()
}

const startOf = (page: Day): WallTime => `${page} ${endOfDay()}:00.000000`

/** The times that stand on the pages from the first to the last one. */
export const timesOn = (first: Day, last = first): [from: WallTime, to: WallTime] => [
  startOf(first),
  add(startOf(add(last, { days: 1 })), { microseconds: -1 }),
]

/**
 * When that took place what is written now on a day's page. On an earlier one it has the page's own date, so that it
 * stands there on all phones: others may have another end of the day.
 */
export function timeToWriteOn(page = currentDay()): WallTime {
  const time = now()
  if (page === pageOf(time)) return time
  const there = `${page}${time.slice(10)}`
  return there < startOf(page) ? startOf(page) : there
}

/** Another time of the same page: half past eleven is before half past one. Where that is still to come, last night is meant. */
export function atTimeOfPage(time: WallTime, timeOfDay: TimeOfDay): WallTime {
  const page = pageOf(time)
  const there = atTimeOfDay(page, timeOfDay)
  if (pageOf(there) === page) return there
  const afterMidnight = add(there, { days: 1 })
  return afterMidnight < now() ? afterMidnight : atTimeOfDay(time, timeOfDay)
}

interface Dated {
  countBy(column: 'date', length: number): Promise<Map<WallTime | undefined, number>>
}

/** How many records each day's page has; those without a time count for none. */
export async function countPages(records: Dated): Promise<Map<Day | undefined, number>> {
  if (endOfDay() === '00:00') return records.countBy('date', 10)
  const pages = new Map<Day | undefined, number>()
  for (const [minute, count] of await records.countBy('date', 16)) {
    const page = minute && pageOf(minute)
    pages.set(page, (pages.get(page) ?? 0) + count)
  }
  return pages
}
