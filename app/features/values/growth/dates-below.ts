import { daysBetween, toEpoch, type WallTime } from '#app/base/time.ts'

/** So much of a chart's width each value has, and a date needs as much. */
export const placeWidth = 50

/** Those of a chart's dates that are written below it: the ends, and some days apart what has room between them. */
export function datesBelow(dates: readonly WallTime[]): WallTime[] {
  const [first, last] = [dates[0]!, dates.at(-1)!]
  const step = dates.length <= 7 ? 1 : dates.length <= 30 ? 7 : 30
  const room = (toEpoch(last) - toEpoch(first)) / Math.max(dates.length, 5) || 1
  const hasRoom = (date: WallTime, next: WallTime) => toEpoch(next) - toEpoch(date) >= room
  const named = [first]
  for (const date of dates)
    if (hasRoom(date, last) && hasRoom(named.at(-1)!, date) && daysBetween(named.at(-1)!, date) >= step) named.push(date)
  return hasRoom(first, last) ? [...named, last] : named
}
