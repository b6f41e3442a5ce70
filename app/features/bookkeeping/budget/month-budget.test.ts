/*
 * Checks the two sources of a month's budget, using settings written as stored JSON text. The
 * categories have to be saved first, because a budget counts only if its tag is found.
 */
import { beforeEach, expect, test } from 'vitest'
import { DbTags } from '#app/data/tag/db-tags.ts'
import { openLocalStore } from '#app/store/local-store.ts'
import { openMirrors } from '#app/store/mirror.ts'
import { saveAll } from '#app/store/row.ts'
import { monthBudgetOf } from './month-budget.ts'

beforeEach(async () => {
  await openLocalStore()
  await openMirrors()
})

test('the month has the budgets of the categories that still exist, or the one set by hand', async () => {
  const category = { calendarUuid: 7, tagType: ['expense'] }
  const [food, travel] = [DbTags.of({ ...category, uuid: 1, name: '餐饮' }), DbTags.of({ ...category, uuid: 2, name: '交通' })]
  const budgets = (text: string) => DbTags.of({ calendarUuid: 7, uuid: 3, name: '记账', attribute: `{"BudgetSettings":${text}}` })
  await saveAll([food, travel])
  // Nothing here says whether the sum counts, and by default it does: 300 + 200. The 50 belongs to
  // uuid 99, which no tag has.
  const topic = budgets('{"totalBudget":0.0,"categoryBudgets":{"1":300.0,"2":200,"99":50.0}}')
  expect(monthBudgetOf(topic)).toBe(500)
  travel.isDelete = true
  await travel.save()
  expect(monthBudgetOf(topic)).toBe(300)
  // The 3000 wins over the category's 300.
  expect(monthBudgetOf(budgets('{"totalBudget":3000.0,"categoryBudgets":{"1":300.0},"useDetailSum":false}'))).toBe(3000)
  expect(monthBudgetOf(DbTags.of({ calendarUuid: 7, name: '新' }))).toBe(0)
})
