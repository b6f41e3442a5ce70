import { daysBetween, toEpoch, type WallTime } from '#app/base/time.ts'

/** So much of a chart's width each value has, in pixels. */
export const placeWidth = 50

/** How long such a place lasts. */
const placeLength = (dates: readonly WallTime[]) =>
  (toEpoch(dates.at(-1)!) - toEpoch(dates[0]!)) / Math.max(dates.length, 5)

/** Those of a chart's dates that are written below it: the ends, and some days apart what has room between them. */
export function datesBelow(dates: readonly WallTime[]): WallTime[] {
  const last = dates.at(-1)!
  const step = dates.length <= 7 ? 1 : dates.length <= 30 ? 7 : 30
  const room = placeLength(dates)
  const isFar = (date: WallTime, next: WallTime) => toEpoch(next) - toEpoch(date) >= room
  const named = thin(dates, (before, date) => isFar(before, date) && isFar(date, last) && daysBetween(before, date) >= step)
  return room ? [...named, last] : named
}

/** Those whose values are written above them: where many come at once, not all of them. */
export const valuesAbove = (dates: readonly WallTime[]) =>
  new Set(thin(dates, (before, date) => toEpoch(date) - toEpoch(before) >= 0.6 * placeLength(dates)))

/** The first one, and each that may stand after the one before. */
const thin = (dates: readonly WallTime[], mayFollow: (before: WallTime, date: WallTime) => boolean) =>
  dates.slice(1).reduce((kept, date) => (mayFollow(kept.at(-1)!, date) ? [...kept, date] : kept), [dates[0]!])
