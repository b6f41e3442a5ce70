import type { Day } from './findings.ts'

const daysAgo = /大前天|前天|前晚|昨[天日晚夜儿]|今[天日早晚]|刚刚|刚才/g
const counts: Record<string, number> = { 大: 3, 前: 2, 昨: 1, 今: 0, 刚: 0 }

/** How many days before the one of writing; undefined where nothing is said. */
export function daysAgoIn(clause: string) {
  const last = clause.match(daysAgo)?.at(-1)
  return last ? counts[last[0]!] : undefined
}

export const daysBefore = (day: Day, days: number): Day => Temporal.PlainDate.from(day).subtract({ days }).toString()
