import { definePage } from '#app/kit/navigation/page.ts'
import { EventDetailController } from './event-detail-controller.ts'

/** One page for each record: whoever opens it again comes back to it. */
export const eventDetailPage = definePage({
  name: 'detail',
  key: (record) => record.localId,
  controller: EventDetailController,
  view: () => import('./EventDetailView.vue'),
})
