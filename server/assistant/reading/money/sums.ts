import { emojiOf } from '../../../catalogue/money-categories.ts'
import { sumsOfRecord } from '../../../limits.ts'
import { type Clause, linesOf } from '../clauses.ts'
import { daysAgoIn, daysBefore } from '../days.ts'
import type { Day, Sum } from '../findings.ts'
import { isQuote, type People } from '../people.ts'
import { findAmounts } from './amounts.ts'
import { expenseOf, incomeOf, namesGoods } from './category.ts'
import { flowIn, isSumAlone } from './direction.ts'
import { isTotal, type Named, settle, sumsUp } from './totals.ts'

/** 买菜35元（排骨28元，青菜7元） */
const detail = /(?<=[元块]\s*)[（(][^）)]{0,80}[）)]/g

export const findSums = (text: string, day: Day, people: People): Sum[] =>
  linesOf(text.replaceAll(detail, ''), people, namesGoods)
    .flatMap((clauses) => sumsOf(clauses, day, people))
    .slice(0, sumsOfRecord)

function sumsOf(clauses: Clause[], today: Day, people: People): Sum[] {
  const sums: Named[] = []
  /** The latest of what was said since the last sum, backwards. */
  let lead: Clause[] = []
  let daysAgo = 0
  let isTheirs = false
  clauses.forEach((clause, index) => {
    const { text, sentence, people: named } = clause
    daysAgo = daysAgoIn(text) ?? daysAgo
    const last = clauses[index - 1]
    const isNext = last?.sentence === sentence && last.head?.circle !== 'helper'
    const goesOn = isTheirs && isNext && !named.length && !newScene.test(text)
    isTheirs = goesOn || isAmongOthers(clause, people)
    const isUnpaid = clause.isOpen || isTheirs || isQuote(text, named) || repeats(clause)
    const shares = isUnpaid ? [] : sharesOf(text)
    const day = daysBefore(today, daysAgo)
    const next = clauses[index + 1]
    const about = next && !findAmounts(next.text).length ? [...lead, next] : lead
    for (const { words, before, amount } of shares.slice(0, sumsOfRecord - sums.length)) {
      const parts = sumsUp(words) ? sums.filter((sum) => sum.sentence === sentence) : []
      // 外婆红包888元，舅舅666元
      const last = !lead.length && isSumAlone(words, people) ? sums.at(-1) : undefined
      const texts = [...about.map(({ text }) => text), ...parts.map(({ clause }) => clause)]
      const isIncome = comesIn(words, before, texts, people)
      const sum = last?.sentence === sentence ? { ...last, clause: words } : sumOf(words, texts, isIncome)
      sums.push({ ...sum, amount, day, sentence, lead: clause.lead, before })
    }
    lead = shares.length ? [] : [clause, ...lead].slice(0, 5)
  })
  return settle(sums).map(({ sentence: _, lead: __, before: ___, ...sum }) => sum)
}

/** What is told up to the last sum decides, or else what stands behind it. */
function isAmongOthers({ text, head, subject }: Clause, people: People) {
  const end = findAmounts(text).at(-1)?.end ?? text.length
  const topic = head || !namesGoods(text) ? subject : undefined
  const flow = flowIn(text.slice(0, end), people, topic) ?? flowIn(text, people, topic)
  return flow === 'elsewhere' || (!flow && head?.circle === 'stranger' && end < text.length)
}

/** 这个月一共花了3000元, but a month's bill is one: 这个月的房租2800元 */
const repeats = ({ text, isLong }: Clause) =>
  (isLong && isTotal(text)) || ((isLong || text.includes('个月')) && /花|已经/.test(text) && !/[买交付充订办报发]了/.test(text))

/** Until then somebody else's affairs go on: 嫂子做了头发，花了680元 */
const newScene = /^(?:[早中晚]上|中午|[上下]午|今[天晚]|昨[天晚]|回[家来]|顺便|路上|然后|后来|刚)/

interface Share {
  amount: number
  words: string
  /** Those up to the sum. */
  before: string
}

const untilAmount = /^(?:我|又|今天|昨天|花了?|付了|[¥￥\s])*$/

/** Several sums in a clause share its words: 奶茶15元面包8元, or 15元奶茶 8元面包. */
function sharesOf(text: string): Share[] {
  const amounts = findAmounts(text)
  const isFirst = amounts.length > 0 && untilAmount.test(text.slice(0, amounts[0]!.start))
  return amounts.map(({ value, start, end }, index) => {
    const from = isFirst && index ? start : (amounts[index - 1]?.end ?? 0)
    const next = amounts[index + 1]
    const to = next && (isFirst ? next.start : end)
    const words = text.slice(from, to).replaceAll(/^[\s、和+及]+|[\s、+]+$/g, '')
    return { amount: value, words, before: text.slice(from, isFirst ? to : end) }
  })
}

function sumOf(words: string, about: string[], isIncome: boolean): Omit<Sum, 'day' | 'amount'> {
  const { category, subCategory } = (isIncome ? incomeOf : expenseOf)([words, ...about])
  return {
    form: isIncome ? 'accounting_income' : 'accounting_expense',
    category,
    emoji: emojiOf(category),
    subCategory: subCategory === category ? '' : subCategory,
    clause: words,
  }
}

/** The nearest words that tell which way money goes; what was bought was paid. */
function comesIn(words: string, before: string, about: string[], people: People) {
  // 舅舅来看宝宝，给了800元
  const told = /^[给塞包发转]/.test(before) ? `${about[0] ?? ''}，${before}` : before
  const isTold = (text: string) => flowIn(text, people, undefined, text === told ? words : text) ?? (namesGoods(text) ? 'out' : undefined)
  return [told, words, ...about].values().map(isTold).find((flow) => flow) === 'in'
}
