import { dayOf, type Day } from '#app/base/time.ts'
import type { DbMenstruation } from '#app/data/menstruation/db-menstruation.ts'
import { intensityOfShare, type HeatIntensity } from '#app/kit/charts/heat.ts'

/** Days are as hot as their share of the busiest day's notes. */
export function heatOfDays(notes: readonly DbMenstruation[]): Map<Day, HeatIntensity> {
  const counts = new Map<Day, number>()
  for (const day of notes.map((note) => dayOf(note.getDate()))) counts.set(day, (counts.get(day) ?? 0) + 1)
  const highest = Math.max(...counts.values())
  return new Map([...counts].map(([day, count]) => [day, intensityOfShare(count / highest)]))
}
