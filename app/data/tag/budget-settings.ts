import { real, toBoolean, toInteger, toMap, toReal, type JsonMap } from '#app/base/json.ts'
import { registerType } from '#app/base/types.ts'

/** What may be spent each month, kept with a topic. */
export class BudgetSettings {
  static readonly typeName = 'BudgetSettings'
  /** Set by hand. */
  totalBudget = 0
  /** By the uuids of their tags. */
  categoryBudgets: ReadonlyMap<number, number> = new Map()
  /** The categories' sum counts, not what was set by hand. */
  useDetailSum = true

  static fromJson(json: JsonMap) {
    const budgets = Object.entries(toMap(json.categoryBudgets) ?? {}).map(([uuid, amount]) => [toInteger(uuid), toReal(amount) ?? 0])
    return Object.assign(new BudgetSettings(), {
      totalBudget: toReal(json.totalBudget) ?? 0,
      categoryBudgets: new Map(budgets.filter(([uuid]) => uuid !== undefined) as [number, number][]),
      useDetailSum: toBoolean(json.useDetailSum) ?? true,
    })
  }

  toJson(): JsonMap {
    const budgets = this.categoryBudgets.entries().map(([uuid, amount]) => [uuid, real(amount)])
    return {
      totalBudget: real(this.totalBudget),
      categoryBudgets: Object.fromEntries(budgets),
      useDetailSum: this.useDetailSum,
    }
  }
}
registerType(BudgetSettings)
