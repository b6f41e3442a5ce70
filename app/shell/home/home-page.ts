/*
 * Ties the name '/home' to its controller and its lazily loaded view.
 */
import { definePage } from '#app/kit/navigation/page.ts'
import { DuskLeafHomeController } from './dusk-leaf-home-controller.ts'

export const homePage = definePage({
  name: '/home',
  controller: DuskLeafHomeController,
  view: () => import('./HomePage.vue'),
})
