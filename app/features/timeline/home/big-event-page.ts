/*
 * Joins the first page's name to its controller and loads the view on demand.
 */
import { definePage } from '#app/kit/navigation/page.ts'
import { BigEventController } from './big-event-controller.ts'

export const bigEventPage = definePage({
  name: '/home/big-event',
  controller: BigEventController,
  view: () => import('./BigEventView.vue'),
})
