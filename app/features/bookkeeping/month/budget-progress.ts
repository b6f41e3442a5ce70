import { toCents } from '../yuan.ts'

/** How much of the budget is spent: a share up to 1, and whole percents, cut off. */
export function progressOf(expense: number, budget: number) {
  const ratio = Math.min(toCents(expense) / toCents(budget), 1)
  return { ratio, percent: Math.min(Math.trunc((toCents(expense) * 100) / toCents(budget)), 100), level: levelOf(ratio) }
}

function levelOf(ratio: number) {
  if (ratio < 0.7) return 'low'
  return ratio < 0.9 ? 'high' : 'full'
}
