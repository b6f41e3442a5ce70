import { millisecondsBetween, now, type WallTime } from '#app/base/time.ts'

const dayLength = 24 * 60 * 60 * 1000

/** Whole days, counted from the hour. */
export const daysSince = (time: WallTime) => Math.floor(Math.abs(millisecondsBetween(time, now())) / dayLength)

/** In milliseconds. */
export const untilNextDay = (time: WallTime) => dayLength - (Math.abs(millisecondsBetween(time, now())) % dayLength)
