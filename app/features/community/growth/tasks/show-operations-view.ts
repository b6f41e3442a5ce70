import type { BaseController } from '#app/kit/controller.ts'
import { definePage } from '#app/kit/navigation/page.ts'
import { push } from '#app/kit/navigation/stack.ts'
import { OperationsController } from './operations-controller.ts'

const operationsPage = definePage({
  name: 'growth-tasks',
  controller: OperationsController,
  view: () => import('./OperationsView.vue'),
})

/** Shows how far the user has come, and what he can do today to get on. */
export const showOperationsView = (prevController: BaseController) => push(operationsPage, { prevController })
