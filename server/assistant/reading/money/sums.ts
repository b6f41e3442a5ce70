import { emojiOf } from '../../../catalogue/money-categories.ts'
import { type Clause, linesOf } from '../clauses.ts'
import { daysAgoIn, daysBefore } from '../days.ts'
import type { Day, Sum } from '../findings.ts'
import { findAmounts } from './amounts.ts'
import { expenseOf, incomeOf, namesGoods } from './category.ts'
import { isBare, isReceived } from './direction.ts'

/** 买菜35元（排骨28元，青菜7元） */
const detail = /(?<=[元块]\s*)[（(][^）)]{0,80}[）)]/g

/** 一斤虾30块，买了两斤，花了60块 */
const price = /([一每]公?[斤个件盒箱袋瓶只条][^，。！？\n\d]{1,6})[\d.]+[元块]钱?(?=，[^，。\n]{0,3}买了[^，。\n]{1,5}，)/g

export const findSums = (text: string, day: Day): Sum[] =>
  linesOf(text.replaceAll(detail, '').replaceAll(price, '$1')).flatMap((clauses) => sumsOf(clauses, day))

function sumsOf(clauses: Clause[], today: Day): Sum[] {
  const sums: (Sum & { sentence: number })[] = []
  /** The latest of what was said since the last sum, backwards. */
  let lead: string[] = []
  let daysAgo = 0
  clauses.forEach(({ text, sentence, isOpen }, index) => {
    daysAgo = daysAgoIn(text) ?? daysAgo
    const shares = isOpen ? [] : sharesOf(text)
    const day = daysBefore(today, daysAgo)
    const next = clauses[index + 1]?.text ?? ''
    const about = findAmounts(next).length ? lead : [...lead, next]
    for (const share of shares) {
      const parts = isTotal(share) ? sums.filter((sum) => sum.sentence === sentence) : []
      const amount = restOf(share.amount, parts)
      const texts = [...about, ...parts.map(({ clause }) => clause)]
      // 外婆红包888元，舅舅666元
      const last = !lead.length && isBare(share.words) ? sums.at(-1) : undefined
      const sum = last?.sentence === sentence ? { ...last, clause: share.words } : sumOf(share, texts)
      if (amount) sums.push({ ...sum, amount, day, sentence })
    }
    lead = shares.length ? [] : [text, ...lead].slice(0, 5)
  })
  return sums.map(({ sentence: _, ...sum }) => sum)
}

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

const total = /^[=＝]|一共|总共|合计|共计|总计|加起来|共(?=\s*[\d¥])/
const isTotal = ({ words }: Share) => total.test(words) && !namesGoods(words)

/** What a total adds to its parts: 买菜30元，水果20元，一共60元 */
function restOf(amount: number, parts: Sum[]) {
  const known = parts.reduce((sum, part) => sum + part.amount, 0)
  return amount < known ? amount : Math.round((amount - known) * 100) / 100
}

function sumOf({ words, before }: Share, about: string[]): Omit<Sum, 'day' | 'amount'> {
  const isIncome = comesIn(words, before, about)
  const { category, subCategory } = (isIncome ? incomeOf : expenseOf)([words, ...about])
  return {
    form: isIncome ? 'accounting_income' : 'accounting_expense',
    category,
    emoji: emojiOf(category),
    subCategory: subCategory === category ? '' : subCategory,
    clause: words,
  }
}

function comesIn(words: string, before: string, about: string[]) {
  // 舅舅来看宝宝，给了800元
  const isContinued = /^[给塞包发转]/.test(before)
  const told = isReceived(isContinued ? `${about[0] ?? ''}，${before}` : before) ?? isReceived(words)
  if (told !== undefined || namesGoods(words)) return told ?? false
  return about.map(isReceived).find((is) => is !== undefined) ?? false
}
