/*
 * Checks which sums told by a model survive when readWords compares them with the text. Expected
 * amounts stand in the order in which they were told.
 */
import { expect, test } from 'vitest'
import { readWords } from './read-words.ts'

// Each row keeps at least one sum, because if none were believed the rules' own findings would
// take over. 216*2 fails since the words give no price for one.
test.each([
  ['a plan, where the rules see one', '咖啡38元，下周想买双鞋500元', ['38', '500'], [38]],
  ['a total beside its parts', '早餐10元，午餐25元，一共35元', ['10', '25', '35'], [10, 25]],
  ['a part beside its total', '超市132元，其中牛奶29元\n打车20', ['132', '29', '20'], [132, 20]],
  ['a part behind 里面', '超市一共花了156.8，里面酸奶32，牛肉68', ['156.8', '32', '68'], [156.8]],
  ['what two packs would cost if one cost as much', '尿不湿两包216，湿巾39', ['216*2', '39'], [39]],
  ['what came back', '咖啡38，退款169到账', ['38', '169'], [38]],
  ['what husband and wife give each other', '老公给我转了500买菜，花了86.5', ['+500', '86.5'], [86.5]],
  ['no plan behind a blank', '小衣服199 万一是妹妹呢', ['199'], [199]],
  ['nothing that wasn’t bought with it', '电影票79.8，爆米花没买', ['79.8'], [79.8]],
])('of what a model tells of a record %s doesn’t count', (_, text, told, expected) => {
  // The whole text is the quote, so only the amount and category can decide; a plus marks income.
  const sums = told.map((amount) => ({ clause: text, amount, category: amount.startsWith('+') ? '其他收入' : '其他支出', daysAgo: 0 }))
  expect(readWords(text, '2024-03-05', undefined, { sums }).sums.map(({ amount }) => amount)).toEqual(expected)
})

test('a sum counts also when it is quoted with the address of a web page', () => {
  // Integer keys are listed in ascending order, so 6 comes before 50.
  const quotes = { 6: '运费6元 https://example.com/a?id=58', 50: '小夜灯50元' }
  const sums = Object.entries(quotes).map(([amount, clause]) => ({ clause, amount, category: '购物', daysAgo: 0 }))
  const found = readWords(Object.values(quotes).join('，'), '2024-03-05', undefined, { sums }).sums
  expect(found.map(({ amount }) => amount)).toEqual([6, 50])
})
