import type { DbMenstruation } from '#app/data/menstruation/db-menstruation.ts'
import { definePage } from '#app/kit/navigation/page.ts'
import { EventDetailController } from './event-detail-controller.ts'

/** One page for each record: whoever opens it again comes back to it. */
export const eventDetailPage = definePage({
  name: 'detail',
  key: ({ argv }) => (argv as DbMenstruation).localId,
  controller: EventDetailController,
  view: () => import('./EventDetailView.vue'),
})
