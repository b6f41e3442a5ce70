import { add, mondayOf, type Day } from '#app/base/time.ts'

/** Days never change, so each list is made once: who shows the same list again has nothing to draw. */
function madeOnce<T>(make: (from: Day) => T) {
  const made = new Map<Day, T>()
  return (from: Day) => {
    const known = made.get(from) ?? make(from)
    made.set(from, known)
    return known
  }
}

export const weekFrom = madeOnce((monday): readonly Day[] =>
  Array.from({ length: 7 }, (_, day) => add(monday, { days: day })),
)

/** The month's six weeks; the first one begins in the month before unless that starts on a Monday. */
export const monthGrid = madeOnce((month): readonly (readonly Day[])[] =>
  Array.from({ length: 6 }, (_, week) => weekFrom(add(mondayOf(month), { days: 7 * week }))),
)
