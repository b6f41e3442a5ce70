import { emojiOf } from '../../../catalogue/money-categories.ts'
import { sumsOfRecord } from '../../../limits.ts'
import { isFeast, isForUs, isOccasion } from '../actors.ts'
import { type Clause, linesOf } from '../clauses.ts'
import { daysAgoIn, daysBefore } from '../days.ts'
import type { Day, Sum } from '../findings.ts'
import { isOther, isQuote, type People, type Person } from '../people.ts'
import { findAmounts } from './amounts.ts'
import { expenseOf, incomeOf, namesGoods } from './category.ts'
import { cut, flowIn, isSumAlone, newDeed, type Told } from './direction.ts'
import { isTotal, type Named, settle, sumsUp } from './totals.ts'

/** 买菜35元（排骨28元，青菜7元） */
const detail = /(?<=[元块]\s*)[（(][^）)]{0,80}[）)]/g

export const findSums = (text: string, day: Day, people: People): Sum[] =>
  linesOf(text.replaceAll(detail, ''), people, namesGoods)
    .flatMap((clauses) => sumsOf(clauses, day))
    .slice(0, sumsOfRecord)

function sumsOf(clauses: Clause[], today: Day): Sum[] {
  const sums: Named[] = []
  /** The latest of what was said since the last sum, backwards. */
  let lead: Clause[] = []
  let daysAgo = 0
  let isTheirs = false
  clauses.forEach((clause, index) => {
    const { text, sentence, people } = clause
    const [last, next] = [clauses[index - 1], clauses[index + 1]]
    daysAgo = daysAgoIn(text) ?? daysAgo
    const isNext = last?.sentence === sentence
    const goesOn = clause.isBare || last?.head?.circle !== 'helper'
    isTheirs =
      (isTheirs && isNext && goesOn && !people.length && !newScene.test(text) && !handsOver.test(text)) ||
      isAmongOthers(clause, last)
    const isUnpaid =
      clause.isOpen ||
      (isTheirs && !clause.isAccepted) ||
      (isQuote(text, people) && !clause.isAccepted) ||
      repeats(clause)
    const shares = isUnpaid ? [] : sharesOf(clause)
    const day = daysBefore(today, daysAgo)
    const about = next && !next.isOpen && !findAmounts(next.text).length ? [...lead, next] : lead
    for (const { words, before, amount } of shares.slice(0, sumsOfRecord - sums.length)) {
      const known = sums.filter((sum) => sum.sentence === sentence)
      const parts = sumsUp(words.text) ? known.map(({ clause }) => ({ text: clause, people: [] })) : []
      // 外婆红包888元，舅舅666元
      const like = !lead.length && isSumAlone(words) ? known.at(-1) : undefined
      const isIncome = comesIn(
        words,
        before,
        [...about, ...parts],
        last?.head ?? last?.people.find(({ circle }) => circle === 'helper'),
      )
      const sum =
        like ??
        sumOf(
          [words, ...about, ...parts].map(({ text }) => text),
          isIncome,
        )
      sums.push({ ...sum, clause: words.text, amount, day, sentence, lead: clause.lead, before: before.text })
    }
    lead = shares.length ? [] : [clause, ...lead].slice(0, 5)
  })
  return settle(sums).map(({ sentence: _, lead: __, before: ___, ...sum }) => sum)
}

/** What is told up to the last sum decides, or else what stands behind it. */
function isAmongOthers(clause: Clause, last?: Clause) {
  const { text, head, subject } = clause
  const amount = findAmounts(text).at(-1)
  // 妈妈爱吃虾，买了两斤
  const isOurDeed = !head && newDeed.test(text)
  const topic = isOurDeed ? undefined : subject
  const flow = flowIn(cut(clause, 0, amount?.end ?? text.length), topic, text) ?? flowIn(clause, topic)
  // 小姑子生二胎，我妈包了两千元
  const isTheirFeast = isOther(head) && !!last && isOther(last.head) && isFeast(last.text)
  if (flow === 'elsewhere' || isTheirFeast) return true
  if (flow || !amount || isOccasion(text)) return !!amount && !head && isOther(subject) && text.endsWith('的')
  // 朋友晒了新手表，一万八千元
  return head?.circle === 'stranger' || (!head && clause.isBare && isTheirEvent(last))
}

const isTheirEvent = (last?: Clause) =>
  !!last?.head &&
  isOther(last.subject) &&
  !isForUs(last.text) &&
  flowIn(last) !== 'in' &&
  (last.isDone || last.head.circle === 'stranger')

/** 这个月一共花了3000元, but a month's bill is one: 这个月的房租2800元 */
const repeats = ({ text, isLong }: Clause) =>
  text.includes('前前后后') ||
  (isLong && (isTotal(text) || /光.{1,6}[就都]/.test(text))) ||
  ((isLong || long.test(text)) && /花|已经/.test(text) && !/[买交付充订办报发]了/.test(text))

/** 从早上到现在 is a day. */
const long = /个月|(?<![今早晚午].{0,4})到现在/

/** Until then somebody else's affairs go on: 嫂子做了头发，花了680元 */
const newScene = /^(?:[早中晚]上|中午|[上下]午|今[天晚]|昨[天晚]|回[家来]|顺便|路上|然后|后来|刚)/

interface Share {
  amount: number
  words: Told
  /** Those up to the sum. */
  before: Told
}

const untilAmount = /^(?:我|又|今天|昨天|花了?|付了|[¥￥\s])*$/

/** Several sums in a clause share its words: 奶茶15元面包8元, or 15元奶茶 8元面包. */
function sharesOf(clause: Clause): Share[] {
  const { text } = clause
  const amounts = findAmounts(text)
  const isFirst = amounts.length > 0 && untilAmount.test(text.slice(0, amounts[0]!.start))
  return amounts.slice(0, sumsOfRecord).map(({ value, start, end }, index) => {
    const from = isFirst && index ? start : (amounts[index - 1]?.end ?? 0)
    const next = amounts[index + 1]
    const to = next ? (isFirst ? next.start : end) : text.length
    const between = /^[\s、和+及]*/.exec(text.slice(from))![0].length
    const words = cut(clause, from + between, to)
    return {
      amount: value,
      words: { ...words, text: words.text.replace(/[\s、+]+$/, '') },
      before: cut(clause, from, isFirst ? to : end),
    }
  })
}

function sumOf(texts: string[], isIncome: boolean): Omit<Sum, 'day' | 'amount' | 'clause'> {
  const { category, subCategory } = (isIncome ? incomeOf : expenseOf)(texts)
  return {
    form: isIncome ? 'accounting_income' : 'accounting_expense',
    category,
    emoji: emojiOf(category),
    subCategory: subCategory === category ? '' : subCategory,
  }
}

/** The nearest words that tell which way money goes; what was bought was paid. */
function comesIn(words: Told, before: Told, about: Told[], last?: Person) {
  // 舅舅来看宝宝，给了800元
  const isServed = last?.circle === 'helper' && !before.text.includes('收')
  const topic = handsOver.test(before.text) && !isServed && !isFeast(about[0]?.text ?? '') ? last : undefined
  const isTold = (told: Told) => flowIn(told) ?? (namesGoods(told.text) ? 'out' : undefined)
  const flows = [flowIn(before, topic, words.text), ...[words, ...about].map(isTold)]
  return flows.find((flow) => flow && flow !== 'elsewhere') === 'in'
}

const handsOver = /^(?:(?:[还又也硬]|悄悄|偷偷|直接)?[给塞包发转]|实?收(?!到))/
