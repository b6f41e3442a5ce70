/*
 * Maps the questions route to its page, importing controller and view when it is first opened.
 */
import { definePage } from '#app/kit/navigation/page.ts'
import type { NamedPages } from '#app/kit/navigation/routes.ts'

export const pages: NamedPages = {
  '/home/big-event/qa': async () => {
    const { QaController } = await import('./qa-controller.ts')
    return definePage({ name: 'questions', controller: QaController, view: () => import('./QaView.vue') })
  },
}
