/*
 * Maps one path to a loader that fetches the controller before it defines the page; the view waits
 * behind its own import.
 */
import { definePage } from '#app/kit/navigation/page.ts'
import type { NamedPages } from '#app/kit/navigation/routes.ts'

export const pages: NamedPages = {
  '/baby-growth-curve': async () => {
    const { BabyGrowthCurveController } = await import('./baby-growth-curve-controller.ts')
    return definePage({
      name: 'baby-growth-curve',
      controller: BabyGrowthCurveController,
      view: () => import('./BabyGrowthCurveView.vue'),
    })
  },
}
