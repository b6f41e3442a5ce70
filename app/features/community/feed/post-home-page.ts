/*
 * Defines the community's home page from its controller and a view imported on demand.
 */
import { definePage } from '#app/kit/navigation/page.ts'
import { PostHomeController } from './post-home-controller.ts'

export const postHomePage = definePage({
  name: '/home/duskLeafPostHome',
  controller: PostHomeController,
  view: () => import('./PostHomeView.vue'),
})
