/*
 * Finds what money was spent on or earned with, by looking up known words in texts. Three
 * vocabularies map each word to a category and subcategory; `expenseOf` and `incomeOf` go through
 * the texts in the order given and fall back to a catch-all category, while the smaller helpers
 * tell where such words stand.
 */
import type { ExpenseCategory, IncomeCategory } from '../../../catalogue/money-categories.ts'
import { type Names, Vocabulary, wordsOf } from '../vocabulary.ts'
import { earnings, goods, occasions } from './money-words.ts'

interface Purpose<Category> {
  category: Category
  subCategory: string
}

function vocabularyOf<Category extends string>(lists: Partial<Record<Category, Names>>) {
  const entries = Object.entries(lists as Record<Category, Names>) as [Category, Names][]
  return new Vocabulary<Purpose<Category>>(
    entries.flatMap(([category, items]) =>
      wordsOf(items).map(([word, subCategory]) => [word, { category, subCategory }] as const),
    ),
  )
}

const knownGoods = vocabularyOf<ExpenseCategory>(goods)
/**
 * Asked only when none of the texts names goods, so goods in a later text still win over an
 * occasion in the first.
 */
const knownOccasions = vocabularyOf<ExpenseCategory>(occasions)
const knownEarnings = vocabularyOf<IncomeCategory>(earnings)

/** The longest word tells most; of several the last, which the others describe. */
const bestIn = <Meaning>(known: Vocabulary<Meaning>, text: string) =>
  known.findIn(text).sort((one, other) => other.word.length - one.word.length || other.start - one.start)[0]?.meaning

/**
 * The iterator is lazy: texts behind the first hit aren't searched, even if they hold a longer
 * word.
 */
const firstIn = <Meaning>(known: Vocabulary<Meaning>, texts: string[]) =>
  texts.values().map((text) => bestIn(known, text)).find((purpose) => purpose)

export const namesGoods = (text: string) => knownGoods.isIn(text)
export const lastGoods = (text: string) => knownGoods.findIn(text).at(-1)
export const lastEarnings = (text: string) => knownEarnings.findIn(text).at(-1)

/** What the first text says counts most. */
export const expenseOf = (texts: string[]): Purpose<ExpenseCategory> =>
  firstIn(knownGoods, texts) ?? firstIn(knownOccasions, texts) ?? { category: '其他支出', subCategory: '' }

export const incomeOf = (texts: string[]): Purpose<IncomeCategory> =>
  firstIn(knownEarnings, texts) ?? { category: '其他收入', subCategory: '' }
