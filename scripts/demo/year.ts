/*
 * Makes up a year of a family's records. Subjects that the year must hold are told first, with
 * seven recent records for each parent; random ones then fill up to the count, and all are sorted
 * by creation.
 */
import type { DbMenstruation } from '#app/data/menstruation/db-menstruation.ts'
import { tellCare, tellGrowth } from './baby-care.ts'
import { yearLength } from './days.ts'
import { tellDay } from './days-log.ts'
import { tellDiary } from './diary.ts'
import { tellHealth, tellInPassing } from './health.ts'
import { tellMoney, tellWages } from './money.ts'
import { tellBaby, tellEveryday, tellFirsts } from './moments.ts'
import type { Teller } from './records.ts'

/**
 * The weights add up to 100, so they read as percentages of the filling.
 */
const kinds = [
  [34, tellEveryday],
  [6, tellInPassing],
  [14, tellBaby],
  [34, tellCare],
  [12, tellMoney],
] as const

/** Days ago: both parents open the app on something new. */
const newest = [0, 0, 0, 0, 1, 1, 2]

/** The family's records of a year, the oldest first. */
export function tellYear(teller: Teller, count: number): DbMenstruation[] {
  const { chance, family } = teller
  // A count of 2500 gives 100 diary pages and 125 ticked days; the caps hold from 5000 on.
  const pages = chance.some(Math.min(count / 25, 200), yearLength)
  const ticked = chance.some(Math.min(count / 20, 250), yearLength)
  const told = [
    ...tellFirsts(teller),
    ...tellGrowth(teller),
    ...tellWages(teller),
    ...tellHealth(teller, Math.min(count / 20, 150)),
    ...pages.map((daysAgo, index) => tellDiary(teller, daysAgo, index)),
    ...ticked.flatMap((daysAgo) => tellDay(teller, daysAgo)),
    ...[family.mother, family.father].flatMap((author) => newest.map((daysAgo) => tellEveryday(teller, daysAgo, author))),
  ]
  // Only fills up: what is told already can exceed a small count, and nothing is cut.
  while (told.length < count) told.push(chance.weigh(kinds)(teller, chance.between(0, yearLength - 1)))
  return told.sort((one, other) => (one.createdAt! < other.createdAt! ? -1 : 1))
}
