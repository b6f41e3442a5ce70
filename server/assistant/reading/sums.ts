import { emojiOf } from '../../catalogue/money-categories.ts'
import type { Day, Sum } from './findings.ts'

/** For now only plain digits with their unit. */
export function findSums(text: string, day: Day): Sum[] {
  return text.split(/[，,。！!？?；;\n]/).flatMap((clause) => {
    const amount = Number(/(\d+(?:\.\d+)?)\s*(?:元|块)/.exec(clause)?.[1] ?? 0)
    if (!amount) return []
    const isIncome = /收到|工资/.test(clause)
    const category = isIncome ? '其他收入' : '其他支出'
    return {
      form: isIncome ? 'accounting_income' : 'accounting_expense',
      amount,
      category,
      emoji: emojiOf(category),
      subCategory: '',
      day,
      clause: clause.trim(),
    }
  })
}
