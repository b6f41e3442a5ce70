/*
 * Reads and changes the budget settings kept in the topic's attribute. The getters work out their
 * values from the topic on each access, so nothing is cached here. Both setters hand their changes
 * to one private method, which lays them over the current settings and stores the result.
 */
import { BudgetSettings } from '#app/data/tag/budget-settings.ts'
import type { DbTags } from '#app/data/tag/db-tags.ts'
import { BaseController } from '#app/kit/controller.ts'
import { saveChange } from '#app/kit/save-change.ts'
import { TagServices } from '#app/services/tags/tag-services.ts'
import { budgetCategoriesOf, budgetSettingsOf, monthBudgetOf } from './month-budget.ts'

/** The monthly budget of a topic. Every change is stored at once, and only what was changed. */
export class AccountingBudgetCreateController extends BaseController<DbTags> {
  get settings() {
    return budgetSettingsOf(this.argv)
  }

  get total() {
    return monthBudgetOf(this.argv)
  }

  get categories() {
    return budgetCategoriesOf(this.argv)
  }

  get expenseTags() {
    return TagServices.getCalendarInstance({ uuid: this.argv.calendarUuid }).getAccountingExpenseTags()
  }

  setCategoryBudget({ uuid }: DbTags, amount: number) {
    return this.change({ categoryBudgets: this.withBudgets([[uuid, amount]]) })
  }

  /** The categories get equal shares of it if they are to follow. */
  setTotalBudget(totalBudget: number, { isShared = false } = {}) {
    const { categories } = this
    const shares = isShared ? categories.map(({ tag }) => [tag.uuid, totalBudget / categories.length] as const) : []
    // A total of 0 or less ends the budget set by hand, and the sum of the categories counts
    // again.
    return this.change({ totalBudget, useDetailSum: totalBudget <= 0, categoryBudgets: this.withBudgets(shares) })
  }

  private withBudgets(changed: readonly (readonly [uuid: number, amount: number])[]) {
    // Later pairs win, so changed amounts replace old ones and the rest stay, including those of
    // deleted categories.
    return new Map([...this.settings.categoryBudgets, ...changed])
  }

  private change(changes: Partial<BudgetSettings>) {
    // Builds a new object, so the current settings are not altered themselves.
    const settings = Object.assign(new BudgetSettings(), this.settings, changes)
    return saveChange(this.argv, () => this.argv.setAttrObj(settings))
  }
}
