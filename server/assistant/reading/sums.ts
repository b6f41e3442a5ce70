/*
 * Finds the sums in a text line by line and makes each an expense or income with its category and
 * day. Within a line the clauses are read in order, since the day, the words since the last sum
 * and the sums found so far all carry over to later clauses. sharesOf splits a clause among its
 * amounts, and sumOf judges each share by its own words first, then by those around it.
 */
import { emojiOf } from '../../catalogue/money-categories.ts'
import { type Amount, findAmounts } from './amounts.ts'
import { expenseOf, incomeOf, namesGoods } from './category.ts'
import { type Clause, linesOf } from './clauses.ts'
import { daysAgoIn, daysBefore } from './days.ts'
import { isReceived } from './direction.ts'
import type { Day, Sum } from './findings.ts'

export const findSums = (text: string, day: Day): Sum[] => linesOf(text).flatMap((clauses) => sumsOf(clauses, day))

const total = /一共|总共|合计|共计|总计|加起来|共(?=\s*[\d¥])/

interface Told extends Sum {
  sentence: number
}

function sumsOf(clauses: Clause[], today: Day): Sum[] {
  const sums: Told[] = []
  /** What was said since the last sum, the latest first. */
  let lead: string[] = []
  let daysAgo = 0
  clauses.forEach(({ text, sentence, isOpen }, index) => {
    daysAgo = daysAgoIn(text) ?? daysAgo
    // A plan gives no sum, but its words still join the lead for the next one.
    const shares = isOpen ? [] : sharesOf(text)
    const next = clauses[index + 1]?.text ?? ''
    // The next clause helps only if it has no amount, for otherwise its words belong to its own
    // sum.
    const about = [...lead, ...(findAmounts(next).length ? [] : [next])]
    for (const share of shares) {
      const parts = total.test(share.words) && !namesGoods(share.words) ? sums.filter((sum) => sum.sentence === sentence) : []
      const known = parts.reduce((all, { amount }) => all + amount, 0)
      // A total counts only for what its parts leave over: after 10 and 25, 一共35元 leaves 0 and is
      // dropped, while 一共40元 adds 5. A total below its parts is kept as it stands.
      const amount = share.amount < known ? share.amount : share.amount - known
      const told = sumOf({ ...share, amount }, [...about, ...parts.map(({ clause }) => clause)])
      if (amount) sums.push({ ...told, day: daysBefore(today, daysAgo), sentence })
    }
    lead = shares.length ? [] : [text, ...lead]
  })
  return sums.map(({ sentence: _, ...sum }) => sum)
}

interface Share {
  words: string
  /** Those before the sum. */
  before: string
  amount: number
}

/** Several sums in a clause share its words: 奶茶15元面包8元, or 15元奶茶 8元面包. */
function sharesOf(text: string): Share[] {
  const amounts = findAmounts(text)
  // Whether goods stand behind their amounts is decided once, by the first, and holds for the
  // whole clause.
  const begins = startsWithAmount(text, amounts[0])
  return amounts.map(({ value, start, end }, index) => {
    const from = begins && index ? start : (amounts[index - 1]?.end ?? 0)
    const to = begins ? amounts[index + 1]?.start : index < amounts.length - 1 ? end : undefined
    const before = text.slice(from, begins ? to : end)
    return { amount: value, before, words: text.slice(from, to).replaceAll(/^[\s、和+及]+|[\s、+]+$/g, '') }
  })
}

const startsWithAmount = (text: string, first?: Amount) =>
  /^(?:我|又|今天|昨天|花了|付了|花|[¥￥\s])*$/.test(text.slice(0, first?.start ?? 0))

function sumOf({ words, before, amount }: Share, about: string[]): Omit<Sum, 'day'> {
  // 舅舅来看宝宝，给了800元
  const sentence = /^[给塞包发转]/.test(before) ? `${about[0]}，${before}` : before
  // Goods in the share's own words settle it as an expense before the neighbours are asked; if
  // nobody can tell, it is an expense too.
  const told = isReceived(sentence) ?? (namesGoods(words) ? false : about.map(isReceived).find((is) => is !== undefined))
  const { category, subCategory } = (told ? incomeOf : expenseOf)([words, ...about])
  return {
    form: told ? 'accounting_income' : 'accounting_expense',
    amount,
    category,
    emoji: emojiOf(category),
    subCategory: subCategory === category ? '' : subCategory,
    clause: words,
  }
}
