import type { BaseController } from '#app/kit/controller.ts'
import { openWith } from '#app/kit/navigation/open-with.ts'
import { definePage } from '#app/kit/navigation/page.ts'
import { push } from '#app/kit/navigation/stack.ts'

/** Shows how far the user has come, and what he can do today to get on. */
export const showOperationsView = (prevController: BaseController) =>
  openWith(() => import('./operations-controller.ts'), ({ OperationsController: controller }) =>
    push(definePage({ name: 'growth-tasks', controller, view: () => import('./OperationsView.vue') }), { prevController }),
  )
