/*
 * Opens the table of levels as a page on the navigation stack, on top of the one that asks for it.
 */
import type { BaseController } from '#app/kit/controller.ts'
import { definePage } from '#app/kit/navigation/page.ts'
import { push } from '#app/kit/navigation/stack.ts'
import { OperationsLevelsController } from './operations-levels-controller.ts'

const levelsPage = definePage({
  name: 'levels',
  controller: OperationsLevelsController,
  // Imported only when it is called, unlike the controller above.
  view: () => import('./OperationsLevels.vue'),
})

/** Shows all levels, and what each of them brings. */
export const showOperationsLevels = (prevController: BaseController) => push(levelsPage, { prevController })
