/*
 * Maps two paths to functions that fetch the page's controller first and pass its view on as a
 * further import, so that neither is loaded before its path is asked for.
 */
import { definePage } from '#app/kit/navigation/page.ts'
import type { NamedPages } from '#app/kit/navigation/routes.ts'

export const pages: NamedPages = {
  '/home/chat-prompt': async () => {
    const { ChatPromptController } = await import('./home/chat-prompt-controller.ts')
    return definePage({ name: 'chat-prompt', controller: ChatPromptController, view: () => import('./home/ChatPromptView.vue') })
  },
  '/home/chat-prompt/chat': async () => {
    const { ChatController } = await import('./chat/chat-controller.ts')
    return definePage({ name: 'chat', controller: ChatController, view: () => import('./chat/ChatView.vue') })
  },
}
