import { definePage } from '#app/kit/navigation/page.ts'
import { CalendarTaskDetailController } from './calendar-task-detail-controller.ts'

/** A task as a page of its own. */
export const taskDetailPage = definePage({
  name: '/home/calendar-task-detail',
  controller: CalendarTaskDetailController,
  view: () => import('./TaskDetailPage.vue'),
})
