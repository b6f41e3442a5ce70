import type { Day, WallTime } from './time.ts'

// Days as whole numbers, 0 for 1970-01-01: thousands of repetitions unfold by plain arithmetic.

const dayLength = 86_400_000

/** Parts beyond their range run on: day 0 is the last one of the month before. */
export const dayNumber = (year: number, month: number, day: number) => Date.UTC(year, month - 1, day) / dayLength

export const numberOfDay = (time: Day | WallTime) => {
  const { year, month, day } = monthDayOf(time)
  return dayNumber(year, month, day)
}

export const dayOfNumber = (number: number): Day => new Date(number * dayLength).toISOString().slice(0, 10)

export const monthDayOf = (time: Day | WallTime) => ({
  year: Number(time.slice(0, 4)),
  month: Number(time.slice(5, 7)),
  day: Number(time.slice(8, 10)),
})

/** From Monday, 1, to Sunday, 7. */
export const weekdayOf = (number: number) => ((((number + 3) % 7) + 7) % 7) + 1

/** The second Wednesday is (2, 3); -1 counts the last one. A fifth one that the month lacks falls into the next. */
export function findNthWeekday(year: number, month: number, nth: number, weekday: number) {
  const last = dayNumber(year, month + 1, 0)
  if (nth === -1) return last - ((weekdayOf(last) - weekday + 7) % 7)
  const first = dayNumber(year, month, 1)
  return first + ((weekday - weekdayOf(first) + 7) % 7) + 7 * (nth - 1)
}
