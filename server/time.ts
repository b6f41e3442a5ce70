import type { World } from './world.ts'

/** Local time with microseconds and without a zone, as the phones write it: `2024-03-05 08:09:10.123456`. */
export type WallTime = string

/** The phones' zone, wherever the server runs. */
const timeZone = 'Asia/Shanghai'

const form = /^\d{4}-\d\d-\d\d \d\d:\d\d:\d\d\.\d{6}$/

export const isWallTime = (value: unknown): value is WallTime =>
  typeof value === 'string' && form.test(value) && isOnCalendar(value)

function isOnCalendar(time: string) {
  try {
    return !!Temporal.PlainDateTime.from(time)
  } catch {
    return false
  }
}

export const fromEpoch = (milliseconds: number): WallTime =>
  write(
    Temporal.Instant.fromEpochMilliseconds(Math.floor(milliseconds))
      .toZonedDateTimeISO(timeZone)
      .toPlainDateTime(),
  )

/** The day that it is for the phones. */
export const today = (world: World) => fromEpoch(world.now()).slice(0, 10)

/** The smallest step later, also of a day that no calendar has: such rows were once taken. */
export function justAfter(time: WallTime): WallTime {
  const microsecond = Number(time.slice(-6)) + 1
  if (microsecond < 1e6) return time.slice(0, -6) + String(microsecond).padStart(6, '0')
  return write(Temporal.PlainDateTime.from(time).add({ microseconds: 1 }))
}

/** Now, unless the clock stands still or was set back. */
export const laterThan = (last: WallTime, now: WallTime) => (last < now ? now : justAfter(last))

const write = (time: Temporal.PlainDateTime) => time.toString({ fractionalSecondDigits: 6 }).replace('T', ' ')
