import { birthdayIn } from '#app/base/ages.ts'
import { partsOf, type Day, type WallTime } from '#app/base/time.ts'

/** One of the child's birthdays. */
export interface ChildYear {
  age: number
  birthday: Day
  /** Whether it is in the present year, however near it is. */
  time: 'past' | 'now' | 'next'
}

/** From the birth to next year's birthday. One who isn't born by then has that day before him. */
export function yearsOf(birth: WallTime | Day, today: Day): ChildYear[] {
  const [born, present] = [partsOf(birth).year, partsOf(today).year]
  return Array.from({ length: Math.max(present - born + 2, 1) }, (_, age) => ({
    age,
    birthday: birthdayIn(born + age, birth),
    time: born + age < present ? 'past' : born + age === present ? 'now' : 'next',
  }))
}

export function titleOf({ age, time }: ChildYear, relation: string) {
  const together = `和${relation}的合影`
  if (age === 0) return `刚出生${together}`
  return { past: `${age}岁${together}`, now: `${age}岁 今年${together}`, next: `明年${together}` }[time]
}
