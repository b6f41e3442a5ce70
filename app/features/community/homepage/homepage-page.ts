/*
 * Ties the homepage's route to its controller and a view imported on demand.
 */
import { definePage } from '#app/kit/navigation/page.ts'
import { HomepageController } from './homepage-controller.ts'

export const homepagePage = definePage({
  name: '/community/homepage',
  controller: HomepageController,
  view: () => import('./HomepageView.vue'),
})
