import { add, mondayOf, type Day } from '#app/base/time.ts'

export const weekFrom = (monday: Day): Day[] =>
  Array.from({ length: 7 }, (_, day) => add(monday, { days: day }))

/** The month's six weeks; the first one begins in the month before unless that starts on a Monday. */
export const monthGrid = (month: Day): Day[][] =>
  Array.from({ length: 6 }, (_, week) => weekFrom(add(mondayOf(month), { days: 7 * week })))
