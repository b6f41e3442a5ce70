/*
 * Ties the paths of the task pages to functions that load them, so that controllers and views are
 * imported only when needed. Several paths share one loader and thus lead to the same page.
 */
import { definePage } from '#app/kit/navigation/page.ts'
import type { NamedPages } from '#app/kit/navigation/routes.ts'

const tasks = async () => {
  const { CalendarTaskController } = await import('./home/calendar-task-controller.ts')
  return definePage({
    name: 'tasks',
    controller: CalendarTaskController,
    view: () => import('./home/CalendarTaskView.vue'),
  })
}

/**
 * The module holds a finished page definition, so it only has to be taken out.
 */
const detail = () => import('./detail/task-detail-page.ts').then(({ taskDetailPage }) => taskDetailPage)

export const pages: NamedPages = {
  '/home/pelloqTask': tasks,
  '/home/menstruation/calendar-task': tasks,
  '/home/calendar-task-detail': detail,
  '/home/pelloqTask/pelloqTaskDetail': detail,
  '/home/menstruation/calendar-task/calendar-task-detail': detail,
}
