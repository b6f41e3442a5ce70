import type { BaseController } from '#app/kit/controller.ts'
import { definePage } from '#app/kit/navigation/page.ts'
import { push } from '#app/kit/navigation/stack.ts'
import { InteractiveController } from './interactive-controller.ts'

const interactionsPage = definePage({
  name: '/community/interactions',
  controller: InteractiveController,
  view: () => import('./InteractiveView.vue'),
})

/** Shows what others did with the user's posts, comments and page. */
export const openInteractions = (prevController: BaseController) => push(interactionsPage, { prevController })
