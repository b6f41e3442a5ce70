import { at } from './days.ts'
import { newRecord, type Teller } from './records.ts'
import { categoryTag, pages } from './tags.ts'
import { expenses, incomes } from './texts/money.ts'

export function tellMoney(teller: Teller, daysAgo: number) {
  const { chance, family } = teller
  const isIncome = chance.is(0.05)
  const category = chance.weigh((isIncome ? incomes : expenses).map((it) => [it.share, it] as const))
  const [item, from, to] = chance.pick(category.items)
  const amount = Math.round((from + chance.next() * (to - from)) * (to < 100 ? 10 : 1)) / (to < 100 ? 10 : 1)
  const author = family.mother
  const time = at(daysAgo, chance.between(7 * 60, 22 * 60))
  const formName = isIncome ? 'accounting_income' : 'accounting_expense'
  const record = newRecord({ place: author.home, author, time, formName })
  record.addThemesForTag([categoryTag(category)])
  record.addThemesUuids([pages.accounting.getCategoryUniqueId({ prefix: false })])
  record.setIconString(category.emoji)
  record.mergeDataString(contentOf(`${item}${isIncome ? '收入' : '花了'}${amount}元`))
  return Object.assign(record, {
    reservedStringFields: `${category.name} - ${item}`,
    reservedNumberFields3: amount,
    classOf: [item],
    keywords: [category.name, item],
  })
}

const contentOf = (text: string) => ({ unit: '元', db_context: { shared_value_map: {}, card: null, text } })
