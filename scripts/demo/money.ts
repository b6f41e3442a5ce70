/*
 * Makes the mother's bookkeeping records. tellMoney() draws one expense or, one time in twenty, an
 * income, and tellWages() gives the fixed salaries. Both leave the record itself to tellSum(),
 * which writes it into the mother's home calendar with her as the author.
 */
import { type ExpenseCategory, emojiOf, type IncomeCategory } from '#server/catalogue/money-categories.ts'
import { at } from './days.ts'
import { newRecord, type Teller } from './records.ts'
import { expenses, incomes } from './texts/money.ts'

export function tellMoney(teller: Teller, daysAgo: number) {
  const { chance } = teller
  const isIncome = chance.is(0.05)
  const [, category, items] = chance.weigh((isIncome ? incomes : expenses).map((it) => [it[0], it] as const))
  const [item, from, to] = chance.pick(items)
  // Ranges ending below 100 keep one decimal, others are whole: 6 to 18 with a draw of 0.37 gives
  // 10.44, so 10.4; 30 to 160 gives 78.1, so 78.
  const amount = Math.round((from + chance.next() * (to - from)) * (to < 100 ? 10 : 1)) / (to < 100 ? 10 : 1)
  return tellSum(teller, daysAgo, { isIncome, category, item, amount })
}

/**
 * Twelve wages, 30 days apart: 12, 42 and so on up to 342 days ago.
 */
export const tellWages = (teller: Teller) =>
  Array.from({ length: 12 }, (_, month) =>
    tellSum(teller, 12 + month * 30, { isIncome: true, category: '工资', item: '月薪', amount: 12_500 }),
  )

interface Sum {
  isIncome: boolean
  category: ExpenseCategory | IncomeCategory
  item: string
  amount: number
}

function tellSum({ chance, family: { mother } }: Teller, daysAgo: number, { isIncome, category, item, amount }: Sum) {
  const time = at(daysAgo, chance.between(7 * 60, 22 * 60))
  const formName = isIncome ? 'accounting_income' : 'accounting_expense'
  const record = newRecord({ place: mother.home, author: mother, time, formName })
  record.addThemes([category])
  record.setIconString(emojiOf(category))
  // Reads like 早餐花了10.4元 or 月薪收入12500元; the bare number goes into reservedNumberFields3.
  record.mergeDataString(contentOf(`${item}${isIncome ? '收入' : '花了'}${amount}元`))
  return Object.assign(record, {
    reservedStringFields: `${category} - ${item}`,
    reservedNumberFields3: amount,
    classOf: [item],
    keywords: [category, item],
  })
}

const contentOf = (text: string) => ({ unit: '元', db_context: { shared_value_map: {}, card: null, text } })
