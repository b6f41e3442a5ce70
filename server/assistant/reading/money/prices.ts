import type { Clause } from '../clauses.ts'
import { type Figure, figuresIn } from '../figures.ts'
import { findNumbers } from '../numbers.ts'

const bought = /[买卖订点拿要付交坐住玩停]/
/** Of these one buys as much as one needs: 30元一斤 is only a price. */
const rate = /斤|小时|[节次人位天晚平亩]/

/**
 * How many were bought of what each figure is the price of: 门票60元一张，买了三张; 0 if that is only a price. `told` is the
 * sentence so far, `next` the clause behind it. They are read once for all: a price list has hundreds.
 */
export function countsOf(figures: Figure[], told: Clause[], next?: Clause): number[] {
  if (!figures.some(({ kind }) => kind === 'each')) return figures.map(() => 1)
  const texts = [...told, ...(next?.isOpen === false ? [next] : [])].map(({ text }) => text)
  const words = texts.join('，')
  let isVague: boolean | undefined
  const numbers = findNumbers(words).filter(({ value }) => value !== 1)
  return figures.map(({ kind, per }) => {
    if (kind !== 'each') return 1
    const several = new RegExp(`^个?${per}(?!半)`)
    const count = numbers.find(({ end }) => several.test(words.slice(end)))?.value
    if (!count && rate.test(per!)) return 0
    isVague ??= told.some(({ isOpen }) => isOpen) || texts.flatMap(figuresIn).some(({ kind }) => kind === 'change')
    if (isVague) return 0
    if (!count) return 1
    // 缝了180件衣服，一件2块5
    return bought.test(words) ? count : 0
  })
}
