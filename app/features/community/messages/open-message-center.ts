import type { BaseController } from '#app/kit/controller.ts'
import { definePage } from '#app/kit/navigation/page.ts'
import { push } from '#app/kit/navigation/stack.ts'
import { MessagesController } from './messages-controller.ts'

const messagesPage = definePage({
  name: '/community/messages',
  controller: MessagesController,
  view: () => import('./MessagesView.vue'),
})

/** Opens the inbox with the news of the app and of other users. */
export const openMessageCenter = (prevController: BaseController) => push(messagesPage, { prevController })
