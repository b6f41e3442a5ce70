/*
 * Collects the sums of a text that the household paid or got. The clauses are read in order, since
 * the day, the words since the last sum and whether the affair is somebody else's carry over from
 * one to the next. Each amount gets a direction and a purpose unless it is dropped as a
 * repetition, bonus, mere price or no news; `settle` then reduces what was named to what was paid.
 */
import { emojiOf } from '../../../catalogue/money-categories.ts'
import { sumsOfRecord } from '../../../limits.ts'
import { type Clause, clausesOf } from '../clauses.ts'
import { daysAgoIn, daysBefore } from '../days.ts'
import type { Day, Sum } from '../findings.ts'
import { isOther, type People } from '../people.ts'
import { type Amount, amountsIn, isNextGift } from './amounts.ts'
import { expenseOf, incomeOf, namesGoods } from './category.ts'
import { flowOf, type Told } from './direction.ts'
import { isNews, isOthersAffair } from './ours.ts'
import { countsOf } from './prices.ts'
import { type Named, settle } from './totals.ts'

export const findSums = (text: string, day: Day, people: People): Sum[] =>
  settle(sumsOf(clausesOf(text, people, namesGoods), day)).slice(0, sumsOfRecord)

function sumsOf(clauses: Clause[], today: Day): Named[] {
  const sums: (Named & Pick<Amount, 'isSure'> & { other?: string })[] = []
  let daysAgo = 0
  let isTheirs = false
  const told = withAmounts(clauses)
  for (const [index, { clause, lead, amounts }] of told.entries()) {
    const { text, sentence } = clause
    const before = clauses.slice(Math.max(0, index - 10), index).filter((one) => one.sentence === sentence)
    const next = told[index + 1]
    // `lead` runs backwards from the nearest clause, and the next one is put last, so what was
    // said before counts more.
    const about = next && !next.clause.isOpen && !next.amounts.length ? [...lead, next.clause] : lead
    // A day holds for the clauses behind it, across sentences too, until another is told.
    daysAgo = daysAgoIn(text) ?? daysAgo
    // A clause that names nobody keeps this true, as `every` holds for an empty list; naming one
    // of ours ends it, unless the clause itself tells of others.
    isTheirs = (isTheirs && clause.people.every(isOther)) || isOthersAffair(clause, amounts.at(-1))
    const ours = isTheirs ? [] : amounts.slice(0, sumsOfRecord - sums.length)
    const counts = countsOf(ours.map(({ figure }) => figure), [...before, clause], next?.clause)
    for (const [at, { figure, words, told, isSure }] of ours.entries()) {
      // Filtered anew for each amount, so that it includes sums just added from the same clause.
      const known = sums.filter((one) => one.sentence === sentence)
      const last = known.at(-1)?.sum
      const count = counts[at]!
      // 爷爷1000元，奶奶500元，买了新鞋: what comes next was done with it.
      const flow = flowOf([told, words], isNextGift(clause, figure.start) ? lead : about, clause)
      // 充了1000元，送200元
      const isBonus = last && /^[送返]了?$/.test(text.slice(0, figure.start))
      const behind = text.slice(figure.end)
      // 体检800元，800元里医保报了300元
      const isWhole = /^[里中](?![午餐杯脊])/.test(behind)
      const other = words.people.find(isOther)?.name
      // 爷爷1000元，奶奶1000元 are two.
      const isKnown = known.some((one) => one.sum.amount === figure.value && (!other || !one.other || one.other === other))
      const isAgain = isKnown && (isWhole || addsNothing(words))
      if (flow === 'elsewhere' || isBonus || isAgain || !count || !isNews(clause, figure)) continue
      // 外婆红包888元，舅舅666元
      const purpose = flow || !last ? purposeOf([words, ...about], flow === 'in') : last
      // 奶粉花了268元。268元的奶粉，心疼
      const { subCategory } = purpose
      // Searches all sums, not just those of the sentence, as the repetition may open a new one.
      // An earlier sum whose words start with a digit doesn't count as the first telling.
      const isSame = ({ sum }: Named) => sum.amount === figure.value && sum.subCategory === subCategory && !/^\d/.test(sum.clause)
      if (!figure.start && /^的[^又再也各]*$/.test(behind) && subCategory && sums.some(isSame)) continue
      // The amount stays the price of one: 60 with a count of 3 becomes 180 only at the end of
      // `settle`.
      sums.push({
        sum: { ...purpose, amount: figure.value, day: daysBefore(today, daysAgo), clause: words.text },
        ...{ kind: figure.kind, sentence, count, isSure, other },
        ...{ hasPurpose: [words, ...lead].some(({ text }) => namesGoods(text)), isPart: part.test(told.text) },
      })
    }
  }
  // Done after the loop because later sums may vouch for an earlier unsure one; it takes at least
  // two sure ones in its sentence.
  const sure = sums.filter(({ isSure }) => isSure)
  // 挂号15 拍片180 炉甘石12
  return sums.filter(({ isSure, sentence }) => isSure || sure.filter((one) => one.sentence === sentence).length > 1)
}

/** 一共花了98元，其中菜30元 */
const part = /其中|里面|包括/

/** 烫发280元，最后收我280元 is said twice. */
const addsNothing = ({ text }: Told) => !namesGoods(text) && !/[又再各+]/.test(text)

/** Each clause with what was said since the last sum, backwards. */
function withAmounts(clauses: Clause[]) {
  let lead: Clause[] = []
  return clauses.map((clause) => {
    const told = { clause, lead, amounts: amountsIn(clause, lead) }
    // Any amount empties the lead, even one that is dropped later; otherwise the nearest five
    // clauses are kept.
    lead = told.amounts.length ? [] : [clause, ...lead].slice(0, 5)
    return told
  })
}

function purposeOf(told: Told[], isIncome: boolean): Omit<Sum, 'amount' | 'day' | 'clause'> {
  const { category, subCategory } = (isIncome ? incomeOf : expenseOf)(told.map(({ text }) => text))
  const form = isIncome ? 'accounting_income' : 'accounting_expense'
  // A subcategory that only repeats its category is emptied, and a sum without one is never
  // dropped as a 268元的奶粉 told twice.
  return { form, category, emoji: emojiOf(category), subCategory: subCategory === category ? '' : subCategory }
}
