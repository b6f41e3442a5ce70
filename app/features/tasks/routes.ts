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

export const pages: NamedPages = {
  '/home/pelloqTask': tasks,
  '/home/menstruation/calendar-task': tasks,
}
