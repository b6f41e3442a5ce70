/*
 * Builds the introduction page on demand; its address and its name are both spelled
 * '/initroduction', and that exact key finds it.
 */
import { definePage } from '#app/kit/navigation/page.ts'
import type { NamedPages } from '#app/kit/navigation/routes.ts'

export const pages: NamedPages = {
  '/initroduction': async () => {
    const { IntroductionController } = await import('./introduction-controller.ts')
    return definePage({
      name: '/initroduction',
      controller: IntroductionController,
      view: () => import('./IntroductionView.vue'),
    })
  },
}
