/*
 * Sorts texts into categories of spending or income by the words they contain. The word lists are
 * turned into finders once, when the module is loaded, and the exported functions try these on the
 * texts in turn until one knows a word.
 */
import type { ExpenseCategory, IncomeCategory } from '../../catalogue/money-categories.ts'
import { earnings, goods, occasions } from './money-words.ts'

interface Found<Category> {
  category: Category
  subCategory: string
}

type Lists = Partial<Record<string, Record<string, string>>>

/** Finds the longest word, of several the last: it is what the others describe. */
function finderOf<Category extends string>(lists: Lists) {
  // A word that is listed twice keeps its last place, as later entries overwrite earlier ones.
  const found = new Map<string, Found<Category>>()
  for (const [category, items] of Object.entries(lists))
    for (const [subCategory, words] of Object.entries(items!))
      for (const word of [subCategory, ...words.split(' ')])
        if (word) found.set(word.toLowerCase(), { category: category as Category, subCategory })
  // A pattern takes the first alternative that fits, so longer words must come before those they
  // begin with. Words go in unescaped and have to be plain text.
  const all = [...found.keys()].sort((one, other) => other.length - one.length).join('|')
  return (text: string) => {
    const words = text.toLowerCase().match(new RegExp(all, 'g')) ?? []
    const best = words.reduce((longest, word) => (word.length >= longest.length ? word : longest), '')
    return found.get(best)
  }
}

const goodsIn = finderOf<ExpenseCategory>(goods)
const occasionIn = finderOf<ExpenseCategory>(occasions)
const earningIn = finderOf<IncomeCategory>(earnings)

export const namesGoods = (text: string) => !!goodsIn(text)

/** The first texts count most. */
export function expenseOf(texts: string[]): Found<ExpenseCategory> {
  // Goods are looked for in all texts before any occasion is, so goods in the last text beat an
  // occasion in the first.
  return firstOf(texts, goodsIn) ?? firstOf(texts, occasionIn) ?? { category: '其他支出', subCategory: '' }
}

export const incomeOf = (texts: string[]): Found<IncomeCategory> =>
  firstOf(texts, earningIn) ?? { category: '其他收入', subCategory: '' }

function firstOf<T>(texts: string[], find: (text: string) => T | undefined) {
  for (const text of texts) {
    const found = find(text)
    if (found) return found
  }
  return undefined
}
