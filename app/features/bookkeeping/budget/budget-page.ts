import { definePage } from '#app/kit/navigation/page.ts'
import { AccountingBudgetCreateController } from './accounting-budget-create-controller.ts'

/** Takes the topic whose monthly budget is set. */
export const budgetPage = definePage({
  name: 'accounting-budget',
  controller: AccountingBudgetCreateController,
  view: () => import('./AccountingBudgetCreateView.vue'),
})
