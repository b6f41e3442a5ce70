import type { Clause } from '../clauses.ts'
import type { Figure } from '../figures.ts'
import { headOf, isOther, isOurs, speakerIn } from '../people.ts'
import { type Amount, cut } from './amounts.ts'
import { gifts } from './deals.ts'
import { flowIn } from './direction.ts'

/** What is planned or quoted is none, nor is 这个月一共花了3000元, which was written down day by day. */
export function isNews({ text, people, isOpen, isLong }: Clause, { start }: Figure) {
  const speaker = speakerIn(text, people.filter(({ end }) => end <= start))
  const isQuote = /^说|说[只要得]/.test(text) || (speaker && !isOurs(speaker))
  return !isOpen && !isQuote && !(isLong && /花|[一总]共/.test(text))
}

/** What others buy, earn, tell or give us is no sum of ours, until something else is told: 嫂子做了头发，花了680元 */
export function isOthersAffair(clause: Clause, last?: Clause, amount?: Amount) {
  const { text, people } = amount?.told ?? clause
  if (isOther(clause.text.startsWith('说') ? last?.head : speakerIn(text, people))) return true
  // 老公说同事中了奖
  const told = cut({ text, people }, text.lastIndexOf('说') + 1, text.length)
  // 隔壁张姐的按摩椅两万多
  if (told.people.some(({ circle, end }) => circle === 'stranger' && told.text[end] === '的')) return true
  if (!isOther(headOf(told.text, told.people))) return false
  const flow = flowIn(told)
  return flow === 'elsewhere' || (flow === 'in' && !amount && !gifts.test(clause.text))
}
