import type { Clause } from '../clauses.ts'
import { type Figure, figuresIn, type Kind } from '../figures.ts'
import { isOther, isOurs } from '../people.ts'
import { isMoney } from './bare.ts'
import { gifts } from './deals.ts'
import { receives, type Told } from './direction.ts'

/** A number of a clause that is money. */
export interface Amount {
  figure: Figure
  /** 鸡蛋2 may be two eggs, unless it stands among sums. */
  isSure: boolean
  /** All that is told of it, and of that what stands before it. */
  words: Told
  told: Told
}

/** How far before a number it is told what it was for. */
const near = 20
const unpaid = new Set<Kind | undefined>(['change', 'rest', 'price'])
const untilFirst = /^[我又花付了¥￥\s]*$/

/** `lead` is what was said since the last sum, backwards. */
export function amountsIn(clause: Clause, lead: Clause[]): Amount[] {
  const { text } = clause
  const said = lead.map(({ text }) => text).toReversed().join('，')
  const figures = figuresIn(text).filter(({ unit }) => unit !== 'other')
  const sums = figures.flatMap((figure, index) => {
    const { unit, kind, start, end } = figure
    if (unpaid.has(kind)) return []
    const before = text.slice(Math.max(figures[index - 1]?.end ?? 0, start - near), start)
    if (unit || (!index && /^[-+－＋]$/.test(before)) || isNextGift(clause, start)) return { figure, isSure: true }
    const told = `${said}，${text.slice(0, endOfTold(clause, start))}`.slice(-2 * near)
    const paid = isMoney(figure, before, told, text.slice(end))
    return paid ? { figure, isSure: paid === 'surely' } : []
  })
  return withWords(clause, sums)
}

/** 大姨包了800 and 给侄子500, but not 包了饺子 nor 给哥哥180, which is milk */
const given = /[包随]了[\d一二两三四五六七八九]|给了?[^，\d了量测喂冲]{1,5}\d+00，|[收随]礼|份子|礼金/

/** 压岁钱：爷爷1000，舅舅666 */
export function isNextGift({ text, people, lead }: Clause, start: number) {
  const giver = people.find(({ end }) => end === start)
  const said = `${lead}，${text.slice(0, giver?.start)}`
  return isOther(giver) && /[，：:]$/.test(said) && (gifts.test(said) || given.test(said))
}

/** Whoever gets or gives a sum may stand between it and the verb: 给妈妈1000, 收了姑姑500, but not 收了姐姐 2 双鞋 */
function endOfTold({ text, people }: Clause, start: number) {
  const last = people.find(({ end }) => end <= start && !text.slice(end, start).trim())
  const before = text.slice(0, last?.start)
  const isGift = last && !isOurs(last) && /[收随]了?$/.test(before) && /^\d{3}/.test(text.slice(start))
  return last && (isGift || receives.test(before)) ? last.start : start
}

/** Several sums in a clause share its words: 奶茶15元面包8元, or 15元奶茶 8元面包. */
function withWords(clause: Clause, sums: Pick<Amount, 'figure' | 'isSure'>[]): Amount[] {
  const { text } = clause
  const isFirst = sums.length > 0 && untilFirst.test(text.slice(0, sums[0]!.figure.start))
  return sums.map(({ figure, isSure }, index) => {
    const [last, next] = [sums[index - 1]?.figure, sums[index + 1]?.figure]
    const from = last ? last.end + /^[\s、和+及]*/.exec(text.slice(last.end))![0].length : 0
    const to = next ? (isFirst ? next.start : figure.end) : text.length
    const words = cut(clause, from, to)
    return {
      ...{ figure, isSure, told: cut(clause, from, figure.end) },
      words: { ...words, text: words.text.replace(/[\s、+]+$/, '') },
    }
  })
}

export const cut = ({ text, people }: Told, from: number, to: number): Told => ({
  text: text.slice(from, to),
  people: people
    .filter(({ start, end }) => start >= from && end <= to)
    .map((person) => ({ ...person, start: person.start - from, end: person.end - from })),
})
