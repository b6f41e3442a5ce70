import type { Day } from '#app/base/time.ts'
import type { DbCalendarEvent } from '#app/data/events/db-calendar-event.ts'
import type { DbTags } from '#app/data/tag/db-tags.ts'
import type { BaseController } from '#app/kit/controller.ts'
import { tellNotOpenYet } from '#app/kit/navigation/routes.ts'

/** What is known of a task before it is written. */
export interface NewTask {
  /** The list on show. */
  list?: DbTags
  deadline?: Day
}

/** The one way to a task's page. */
export const openTask = (_task: DbCalendarEvent) => tellNotOpenYet()

/** Writes a new task into the calendar of the page. */
export const openEventEditor = (_prevController: BaseController, _known?: NewTask) => tellNotOpenYet()
