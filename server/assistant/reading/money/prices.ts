import type { Clause } from '../clauses.ts'
import { type Figure, figuresIn } from '../figures.ts'
import { findNumbers } from '../numbers.ts'
import { namesGoods } from './category.ts'
import { endOfDeal } from './deals.ts'

const bought = /[买卖订点拿要付交坐住玩停]/
/** Of these one buys as much as one needs: 30元一斤 is only a price. */
const rate = /公?斤|小时|[节次人位天晚平亩]/

/**
 * How many were bought, if the figure is the price of one: 门票60元一张，买了三张; 0 if that is only a price. `told` is the sentence so
 * far, `next` the clause behind it.
 */
export function countOf({ kind, per }: Figure, told: Clause[], next?: Clause) {
  if (kind !== 'each') return 1
  const texts = [...told, ...(next?.isOpen === false ? [next] : [])].map(({ text }) => text)
  const words = texts.join('，')
  const figures = texts.flatMap(figuresIn)
  const isUnsure = told.some(({ isOpen }) => isOpen) || figures.some((one) => one.kind === 'change')
  if (isUnsure || !(endOfDeal(words) || namesGoods(words))) return 0
  const [count] = countsIn(words, per!)
  // 一头1200，一头1350
  const isRepeated = figures.filter((one) => one.per === per).length > 1
  if (rate.test(per!) && (isRepeated || !count)) return 0
  if (isRepeated) return 1
  const taken = count ?? (/来回|往返/.test(words) ? 2 : 1)
  // 缝了180件衣服，一件2块5
  return taken === 1 || bought.test(words) ? taken : 0
}

/** 三张, 两斤半, and 买了一张 */
const countsIn = (words: string, per: string) =>
  findNumbers(words).flatMap(({ value = 1, start, end }) => {
    const [all, half] = new RegExp(`^个?${per}(半)?`).exec(words.slice(end)) ?? []
    const isCount = all && (value !== 1 || half || /[买要拿点]了$/.test(words.slice(0, start)))
    return isCount ? value + (half ? 0.5 : 0) : []
  })
