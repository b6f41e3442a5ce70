/*
 * Defines the page of a child's home, whose controller is imported only when the route's function
 * is called.
 */
import { definePage } from '#app/kit/navigation/page.ts'
import type { NamedPages } from '#app/kit/navigation/routes.ts'

export const pages: NamedPages = {
  '/home/babyHome': async () => {
    const { BabyHomeController } = await import('./baby-home-controller.ts')
    return definePage({ name: 'baby-home', controller: BabyHomeController, view: () => import('./BabyHomeView.vue') })
  },
}
