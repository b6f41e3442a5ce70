import type { Figure } from '../figures.ts'
import type { Sum } from '../findings.ts'

/** A sum as it was named, which need not be one that was paid. */
export interface Named {
  sum: Sum
  kind: Figure['kind']
  sentence: number
  /** Whether its own words say what it was for. */
  hasPurpose: boolean
  /** 其中门票240元 */
  isPart: boolean
  /** How many were bought, if it is the price of one. */
  count: number
}

/** What was paid, of all that was named: change, prices, totals and their parts count once. */
export function settle(named: Named[]): Sum[] {
  const paid: Named[] = []
  /** What may still be told of the last whole. */
  let rest = 0
  for (let index = 0; index < named.length; index++) {
    const next = named[index]!
    const { kind, sentence, hasPurpose, sum } = next
    const last = paid.at(-1)
    const goesOn = last?.sentence === sentence
    const parts = kind === 'total' && !hasPurpose ? paid.filter((one) => one.sentence === sentence) : []
    if (goesOn && next.isPart) rest = last.sum.amount
    if (kind === 'back' && last) last.sum.amount = round(last.sum.amount - sum.amount)
    else if (goesOn && sum.amount <= rest) rest = round(rest - sum.amount)
    else if (goesOn && (isPriceOf(last, next) || (kind === 'share' && sum.amount < last.sum.amount)))
      paid.splice(-1, 1, { ...next, sum: { ...last.sum, amount: sum.amount, clause: sum.clause } })
    else if (!goesOn || !isPriceOf(next, last)) {
      const known = amountOf(parts)
      // 房租3000元，押金3000元，一共12000元
      if (sum.amount > known) paid.splice(paid.length - parts.length, parts.length, next)
      rest = 0
      if (kind === 'total') index += partsOf(next, named.slice(index + 1))
    }
  }
  return paid.map(({ sum, count }) => ({ ...sum, amount: round(sum.amount * count) })).filter(({ amount }) => amount > 0)
}

/** 一斤虾30元，买了两斤半，花了75元 */
const isPriceOf = ({ kind, sum: { amount } }: Named, whole: Named) =>
  whole.kind !== 'each' && whole.sum.amount > amount && (kind === 'share' || (kind === 'each' && !whole.hasPurpose))

/** How many of the next sums add up to this one: 一共花了100元，打车40元，吃饭60元 */
function partsOf({ sum }: Named, next: Named[]) {
  let rest = sum.amount
  const count = next.findIndex((part) => part.sum.form !== sum.form || (rest = round(rest - part.sum.amount)) <= 0) + 1
  return rest === 0 ? count : 0
}

const amountOf = (named: Named[]) => round(named.reduce((all, { sum, count }) => all + sum.amount * count, 0))
const round = (amount: number) => Math.round(amount * 100) / 100
