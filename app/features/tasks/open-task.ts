import type { DbCalendarEvent } from '#app/data/events/db-calendar-event.ts'
import type { BaseController } from '#app/kit/controller.ts'
import { definePage } from '#app/kit/navigation/page.ts'
import { showPlatformModalBottomSheet } from '#app/kit/sheet/sheet.ts'
import { CalendarTaskDetailController } from './detail/calendar-task-detail-controller.ts'
import { CalendarCreateEventController, type NewTask } from './editor/calendar-create-event-controller.ts'

const taskDetail = definePage({
  name: 'task',
  controller: CalendarTaskDetailController,
  view: () => import('./detail/CalendarTaskDetailView.vue'),
})

const eventEditor = definePage({
  name: 'event-editor',
  controller: CalendarCreateEventController,
  view: () => import('./editor/CalendarCreateEventView.vue'),
})

/** The one way to a task: it is drawn up over its list. */
export const openTask = (task: DbCalendarEvent) =>
  showPlatformModalBottomSheet(taskDetail, { title: '提醒事项', argv: task })

/** Writes a new task into the calendar of the page, and answers with it. */
export const openEventEditor = (prevController: BaseController, known?: NewTask) =>
  showPlatformModalBottomSheet(eventEditor, { prevController, argv: known, showHandbar: false })
