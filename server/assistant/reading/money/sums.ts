import { emojiOf } from '../../../catalogue/money-categories.ts'
import { sumsOfRecord } from '../../../limits.ts'
import { type Clause, linesOf } from '../clauses.ts'
import { daysAgoIn, daysBefore } from '../days.ts'
import type { Day, Sum } from '../findings.ts'
import type { People, Person } from '../people.ts'
import { findAmounts } from './amounts.ts'
import { expenseOf, incomeOf, namesGoods } from './category.ts'
import { isReceived, isSumAlone, staysOutside } from './direction.ts'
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
  let lead: string[] = []
  let daysAgo = 0
  let topic: Person | undefined
  let isOthers = false
  clauses.forEach((clause, index) => {
    const { text, sentence, isOpen } = clause
    daysAgo = daysAgoIn(text) ?? daysAgo
    isOthers = staysOutside(clause, topic) || (isOthers && (clause.isBare || isMereCost(text)))
    topic = clause.head ?? topic
    const shares = isOpen || isOthers || repeats(clause) ? [] : sharesOf(text)
    const day = daysBefore(today, daysAgo)
    const next = clauses[index + 1]?.text ?? ''
    const about = findAmounts(next).length ? lead : [...lead, next]
    for (const { words, before, amount } of shares.slice(0, sumsOfRecord - sums.length)) {
      const parts = sumsUp(words) ? sums.filter((sum) => sum.sentence === sentence) : []
      const texts = [...about, ...parts.map(({ clause }) => clause)]
      // 外婆红包888元，舅舅666元
      const last = !lead.length && isSumAlone(words, people) ? sums.at(-1) : undefined
      const sum = last?.sentence === sentence ? { ...last, clause: words } : sumOf(words, before, texts, people)
      sums.push({ ...sum, amount, day, sentence, lead: clause.lead, before })
    }
    lead = shares.length ? [] : [text, ...lead].slice(0, 5)
  })
  return settle(sums).map(({ sentence: _, lead: __, before: ___, ...sum }) => sum)
}

/** 这个月一共花了3000元, but a month's bill is one: 这个月的房租2800元 */
const repeats = ({ text, isLong }: Clause) =>
  (isLong && isTotal(text)) || ((isLong || text.includes('个月')) && /花/.test(text) && !/[买交付充订办报]了/.test(text))

/** 嫂子做了头发，花了680元 */
const isMereCost = (text: string) => /^(?:说|一共|总共|才|大概|就)*花了?/.test(text) && !namesGoods(text)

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

function sumOf(words: string, before: string, about: string[], people: People): Omit<Sum, 'day' | 'amount'> {
  const isIncome = comesIn(words, before, about, people)
  const { category, subCategory } = (isIncome ? incomeOf : expenseOf)([words, ...about])
  return {
    form: isIncome ? 'accounting_income' : 'accounting_expense',
    category,
    emoji: emojiOf(category),
    subCategory: subCategory === category ? '' : subCategory,
    clause: words,
  }
}

function comesIn(words: string, before: string, about: string[], people: People) {
  // 舅舅来看宝宝，给了800元
  const isContinued = /^[给塞包发转]/.test(before)
  const told = isReceived(isContinued ? `${about[0] ?? ''}，${before}` : before, people) ?? isReceived(words, people)
  if (told !== undefined || namesGoods(words)) return told ?? false
  const teller = about.find((text) => isReceived(text, people) !== undefined || namesGoods(text))
  return !!teller && !!isReceived(teller, people)
}
