/*
 * Defines the page of the introduction; its view is imported only when it is needed.
 */
import { definePage } from '#app/kit/navigation/page.ts'
import { HeartSpaceController } from './heart-space-controller.ts'

export const heartSpacePage = definePage({
  name: '/community/heart-space',
  controller: HeartSpaceController,
  view: () => import('./HeartSpaceOnboarding.vue'),
})
