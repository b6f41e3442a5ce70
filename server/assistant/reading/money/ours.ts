import type { Clause } from '../clauses.ts'
import type { Figure } from '../figures.ts'
import { headOf, isOther, isOurs, speakerIn } from '../people.ts'
import type { Amount } from './amounts.ts'
import { flowIn } from './direction.ts'

/** What is planned or quoted is none, nor is 这个月一共花了3000元, which was written down day by day. */
export function isNews({ text, people, isOpen, isLong }: Clause, { start }: Figure) {
  const speaker = speakerIn(text, people.filter(({ end }) => end <= start))
  const isQuote = speaker && !isOurs(speaker)
  return !isOpen && !isQuote && !(isLong && /花|[一总]共/.test(text))
}

/** What others buy, earn, tell or give us is no sum of ours, until something else is told: 嫂子做了头发，花了680元 */
export function isOthersAffair(clause: Clause, amount?: Amount) {
  const { text, people } = amount?.told ?? clause
  if (!isOther(headOf(text, people))) return false
  const flow = flowIn({ text, people })
  return flow === 'elsewhere' || (flow === 'in' && !amount)
}
