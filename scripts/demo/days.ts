/*
 * Turns "so many days ago, at this minute" into dates and times that don't lie ahead. Today's
 * dates and the current moment are taken once, on loading.
 */
import { add, now, today, type Day, type WallTime } from '#app/base/time.ts'

/** How far the demo looks back. */
export const yearLength = 365

const days = Array.from({ length: yearLength + 90 }, (_, daysAgo) => add(today(), { days: -daysAgo }))
const started = now()

export const dayAgo = (daysAgo: number): Day => days[daysAgo] ?? add(today(), { days: -daysAgo })

const two = (number: number) => String(Math.floor(number)).padStart(2, '0')

export const clockTime = (minute: number) => `${two(minute / 60)}:${two(minute % 60)}`

/** What would lie ahead happened the day before. */
export function at(daysAgo: number, minute: number, second = 0): WallTime {
  // Written with fixed widths, largest unit first, so comparing as text compares the times.
  const time = `${dayAgo(daysAgo)} ${clockTime(minute)}:${two(second)}.000000`
  // At 09:00, at(0, 600) gives yesterday 10:00.
  return time > started ? at(daysAgo + 1, minute, second) : time
}
