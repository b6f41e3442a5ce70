import { birthdayIn, getAgeYear } from '#app/base/ages.ts'
import { partsOf, type Day, type WallTime } from '#app/base/time.ts'

/** A year of the child's life, which begins with a birthday. */
export interface ChildYear {
  age: number
  birthday: Day
  /** How it lies to today: the year that the child lives in is `now`. */
  time: 'past' | 'now' | 'next'
}

/** From the birth to the next birthday. One who isn't born yet has that day before him. */
export function yearsOf(birth: WallTime | Day, today: Day): ChildYear[] {
  const age = Math.max(getAgeYear(birth, today), -1)
  const born = partsOf(birth).year
  return Array.from({ length: age + 2 }, (_, year) => ({
    age: year,
    birthday: birthdayIn(born + year, birth),
    time: year < age ? 'past' : year === age ? 'now' : 'next',
  }))
}

export function titleOf({ age, time }: ChildYear, relation: string) {
  const together = `和${relation}的合影`
  if (age === 0) return `刚出生${together}`
  return { past: `${age}岁${together}`, now: `${age}岁 今年${together}`, next: `明年${together}` }[time]
}
