/*
 * Sets budgets through the controller as a user would and checks the total after each step, then
 * reads what the store holds. The order matters: the total follows the categories only until
 * setTotalBudget is called.
 */
import { beforeEach, expect, test } from 'vitest'
import { dbTags, DbTags } from '#app/data/tag/db-tags.ts'
import { make } from '#app/kit/controller.ts'
import { openLocalStore } from '#app/store/local-store.ts'
import { openMirrors } from '#app/store/mirror.ts'
import { saveAll } from '#app/store/row.ts'
import { AccountingBudgetCreateController } from './accounting-budget-create-controller.ts'

beforeEach(async () => {
  await openLocalStore()
  await openMirrors()
})

/**
 * Without the expense type a tag is no category, which is what the topic needs.
 */
const tag = (uuid: number, name: string, isExpense = true) =>
  DbTags.of({ uuid, name, calendarUuid: 7, tagType: isExpense ? ['expense'] : [] })

test('a budget is the sum of its living categories until it is set by hand, and is then shared out among them', async () => {
  const [food, travel, toys, topic] = [tag(1, '餐饮'), tag(2, '交通'), tag(3, '玩具'), tag(4, '记账', false)]
  await saveAll([food, travel, toys, topic])
  const controller = make(AccountingBudgetCreateController, { arguments: { argv: topic } })
  for (const [category, amount] of [[food, 300], [travel, 200], [toys, 100]] as const)
    await controller.setCategoryBudget(category, amount)
  expect(controller.total).toBe(600)
  toys.isDelete = true
  await toys.save()
  // 300 + 200 remain once the 100 of the deleted category no longer counts.
  expect(controller).toMatchObject({ total: 500, settings: { totalBudget: 0, useDetailSum: true } })

  await controller.setTotalBudget(1000)
  await controller.setCategoryBudget(travel, 50)
  expect(controller.total).toBe(1000)

  // 900 is split between the two living categories, 450 each. The deleted one keeps its stored
  // 100.
  await controller.setTotalBudget(900, { isShared: true })
  expect(controller.categories).toEqual([food, travel].map((tag) => ({ tag, amount: 450 })))
  const [stored] = await dbTags.where({ uuid: 4 }).values('attribute')
  expect(JSON.parse(stored!)).toEqual({
    BudgetSettings: { totalBudget: 900, categoryBudgets: { 1: 450, 2: 450, 3: 100 }, useDetailSum: false },
  })
  controller.close()
})
