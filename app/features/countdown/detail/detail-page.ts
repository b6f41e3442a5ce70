/*
 * Defines the page of large countdown cards, whose view is imported only when it is asked for.
 */
import { definePage } from '#app/kit/navigation/page.ts'
import { CountdownDetailController } from './countdown-detail-controller.ts'

export const countdownDetailPage = definePage({
  name: 'countdown-detail',
  controller: CountdownDetailController,
  view: () => import('./CountdownDetailView.vue'),
})
