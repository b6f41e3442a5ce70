import { expect, test } from 'vitest'
import { readWords } from './read-words.ts'

test.each([
  ['a plan, where the rules see one', '咖啡38元，下周想买双鞋500元', ['38', '500'], [38]],
  ['a total beside its parts', '早餐10元，午餐25元，一共35元', ['10', '25', '35'], [10, 25]],
])('of what a model tells of a record %s doesn’t count', (_, text, told, expected) => {
  const sums = told.map((amount) => ({ clause: text, amount, category: '其他支出', daysAgo: 0 }))
  expect(readWords(text, '2024-03-05', undefined, { sums }).sums.map(({ amount }) => amount)).toEqual(expected)
})
