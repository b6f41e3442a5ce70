import { add, monthStart, now, partsOf, today, type Day, type WallTime } from '#app/base/time.ts'

const fewest = 6

const monthsOf = (time: WallTime | Day) => partsOf(time).year * 12 + partsOf(time).month

/** The months from that of the time to this one, or this year's if it is yet to come; never fewer than six. */
export function monthsSince(time: WallTime): Day[] {
  const first = time > now() ? `${today().slice(0, 4)}-01-01` : monthStart(time)
  const length = Math.max(monthsOf(today()) - monthsOf(first) + 1, fewest)
  return Array.from({ length }, (_, months) => add(first, { months }))
}
