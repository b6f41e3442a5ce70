import type { Clause } from '../clauses.ts'
import { type Figure, figuresIn } from '../figures.ts'
import { findNumbers } from '../numbers.ts'

const bought = /[买卖订点拿要付交坐住玩停]/
/** Of these one buys as much as one needs: 30元一斤 is only a price. */
const rate = /斤|小时|[节次人位天晚平亩]/

/**
 * How many were bought, if the figure is the price of one: 门票60元一张，买了三张; 0 if that is only a price. `told` is the sentence so
 * far, `next` the clause behind it.
 */
export function countOf({ kind, per }: Figure, told: Clause[], next?: Clause) {
  if (kind !== 'each') return 1
  const texts = [...told, ...(next?.isOpen === false ? [next] : [])].map(({ text }) => text)
  const words = texts.join('，')
  if (told.some(({ isOpen }) => isOpen) || texts.flatMap(figuresIn).some(({ kind }) => kind === 'change')) return 0
  const several = new RegExp(`^个?${per}(?!半)`)
  const count = findNumbers(words).find(({ value, end }) => value !== 1 && several.test(words.slice(end)))?.value
  if (!count) return rate.test(per!) ? 0 : 1
  // 缝了180件衣服，一件2块5
  return bought.test(words) ? count : 0
}
