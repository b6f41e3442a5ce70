import { BudgetSettings } from '#app/data/tag/budget-settings.ts'
import type { DbTags } from '#app/data/tag/db-tags.ts'
import { TagServices } from '#app/services/tags/tag-services.ts'

export interface BudgetCategory {
  tag: DbTags
  amount: number
}

export const budgetSettingsOf = (topic: DbTags) => topic.findAttr(BudgetSettings) ?? new BudgetSettings()

/** The categories that have a budget. One that was deleted has none. */
export function budgetCategoriesOf(topic: DbTags): BudgetCategory[] {
  const { categoryBudgets } = budgetSettingsOf(topic)
  const categories = TagServices.getCalendarInstance({ uuid: topic.calendarUuid }).getAccountingExpenseTags()
  return categories.flatMap((tag) => {
    const amount = categoryBudgets.get(tag.uuid)
    return amount === undefined ? [] : { tag, amount }
  })
}

/** What may be spent in a month; 0 is no budget. */
export function monthBudgetOf(topic: DbTags) {
  const { totalBudget, useDetailSum } = budgetSettingsOf(topic)
  return useDetailSum ? budgetCategoriesOf(topic).reduce((sum, { amount }) => sum + amount, 0) : totalBudget
}
