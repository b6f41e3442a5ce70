import { clock } from './clock.ts'

/** Local time as text, `2024-03-05 08:09:10.123456`: stored, sent, compared and sorted as it stands. */
export type WallTime = string

/** `2024-03-05`. Whatever takes a time also takes a day, as its midnight. */
export type Day = string

/** Stands for a time that was never set. */
export const timeZero: WallTime = '1970-01-01 00:00:00.000000'

const toText = (time: Temporal.PlainDateTime): WallTime =>
  time.toString({ fractionalSecondDigits: 6 }).replace('T', ' ')

const toLocal = (instant: Temporal.Instant) =>
  instant.toZonedDateTimeISO(Temporal.Now.timeZoneId()).toPlainDateTime()

const fromMicroseconds = (microseconds: number) =>
  toText(toLocal(new Temporal.Instant(BigInt(microseconds) * 1000n)))

/** Never gives the same time twice in a row. */
export const now = (): WallTime => fromMicroseconds(clock.tick())

export const today = (): Day => dayOf(fromMicroseconds(Math.floor(clock.now() * 1000)))

export const fromEpoch = (milliseconds: number): WallTime => fromMicroseconds(Math.floor(milliseconds * 1000))

/** Milliseconds since the epoch when this device's clocks show the time. */
export const toEpoch = (time: WallTime | Day) =>
  Temporal.PlainDateTime.from(time).toZonedDateTime(Temporal.Now.timeZoneId()).epochMilliseconds

const zone = /[T ]\d\d.*(Z|[+-]\d\d(:?\d\d)?)$/i

/** Reads every ISO 8601 form; one with a zone becomes the local time of that instant. */
export function parseTime(text: unknown): WallTime | undefined {
  if (typeof text !== 'string') return undefined
  try {
    return toText(zone.test(text) ? toLocal(Temporal.Instant.from(text)) : Temporal.PlainDateTime.from(text))
  } catch {
    return undefined
  }
}

export const dayOf = (time: WallTime | Day): Day => time.slice(0, 10)

/** Parts beyond their range run on: month 13 is the next January, day 0 the last day of the month before. */
export const dayFrom = (year: number, month = 1, day = 1): Day =>
  new Temporal.PlainDate(year, 1, 1)
    .add({ months: month - 1 })
    .add({ days: day - 1 })
    .toString()

/** Year, month, day, hour … as numbers; `dayOfWeek` counts from Monday, 1. */
export const partsOf = (time: WallTime | Day) => Temporal.PlainDateTime.from(time)

/** Calendar arithmetic: 01-31 and a month is the end of February. A day stays a day. */
export function add(time: WallTime | Day, duration: Temporal.DurationLike) {
  if (time.length === 10) return Temporal.PlainDate.from(time).add(duration).toString()
  return toText(Temporal.PlainDateTime.from(time).add(duration))
}

export const compareTimes = (a: WallTime, b: WallTime) => Number(a > b) - Number(a < b)

/** Midnights passed between the two, negative when `to` is earlier. */
export const daysBetween = (from: WallTime | Day, to: WallTime | Day) =>
  Temporal.PlainDate.from(dayOf(from)).until(dayOf(to)).days

export const millisecondsBetween = (from: WallTime | Day, to: WallTime | Day) =>
  Temporal.PlainDateTime.from(from).until(to).total('milliseconds')

// A flight to the west sets the phone's clock back: whatever lasts ends no earlier than it began.

/** Now, as the end of what began then. */
export const endingNow = (start: WallTime): WallTime => [start, now()].sort()[1]!

/** Milliseconds, never below 0. */
export const lasting = (start: WallTime, end = now()) => Math.max(millisecondsBetween(start, end), 0)

export const dayStart = (time: WallTime | Day): WallTime => `${dayOf(time)} 00:00:00.000000`
export const dayEnd = (time: WallTime | Day): WallTime => `${dayOf(time)} 23:59:59.999999`

export const mondayOf = (time: WallTime | Day): Day => add(dayOf(time), { days: 1 - partsOf(time).dayOfWeek })
export const sundayOf = (time: WallTime | Day): Day => add(dayOf(time), { days: 7 - partsOf(time).dayOfWeek })

export const monthStart = (time: WallTime | Day): Day => `${time.slice(0, 7)}-01`
export const monthEnd = (time: WallTime | Day): Day => `${time.slice(0, 7)}-${partsOf(time).daysInMonth}`

/** The first day of the month before or after. */
export const previousMonth = (time: WallTime | Day): Day => add(monthStart(time), { months: -1 })

export const isSameDay = (a: WallTime | Day, b: WallTime | Day) => dayOf(a) === dayOf(b)
export const isSameMonth = (a: WallTime | Day, b: WallTime | Day) => a.slice(0, 7) === b.slice(0, 7)
export const isSameYear = (a: WallTime | Day, b: WallTime | Day) => a.slice(0, 4) === b.slice(0, 4)
export const isToday = (time: WallTime | Day) => isSameDay(time, today())
