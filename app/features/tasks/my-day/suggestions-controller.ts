/*
 * Offers open tasks for today in two lists that one live query fills together, so both are
 * replaced at once whenever tasks change. Tapping a task switches its myToDay mark, and the sheet
 * closes after the last one.
 */
import { add, dayEnd, dayStart, today } from '#app/base/time.ts'
import { dbCalendarEvents, type DbCalendarEvent } from '#app/data/events/db-calendar-event.ts'
import { BaseController } from '#app/kit/controller.ts'
import { saveChange } from '#app/kit/save-change.ts'
import { calendarsOfUser, tasksToSuggest } from '#app/services/tasks/task-lists.ts'
import { liveQuery } from '#app/store/live-query.ts'

/** What the user might do today, too. */
export class SuggestionsController extends BaseController {
  yesterdayTasks: readonly DbCalendarEvent[] = []
  recentTasks: readonly DbCalendarEvent[] = []
  /**
   * Tells lists not yet read from lists that are empty.
   */
  isRead = false

  override onInit() {
    const yesterday = add(today(), { days: -1 })
    const open = tasksToSuggest(calendarsOfUser())
    // Narrows the same query, so a task changed yesterday can stand in both lists.
    const ofYesterday = open.where(({ updatedAt }) => updatedAt.between(dayStart(yesterday), dayEnd(yesterday)))
    const find = () => Promise.all([ofYesterday.find(), open.find()])
    this.own(
      liveQuery([dbCalendarEvents], find, ([yesterdayTasks, recentTasks]) =>
        Object.assign(this, { yesterdayTasks, recentTasks, isRead: true }),
      ),
    )
  }

  /** With the last one nothing is left to choose from. */
  async toggleMyToDay(task: DbCalendarEvent) {
    // Worked out before the save, which may refill both lists. One task standing in both still
    // counts as the last.
    const isLast = [...this.yesterdayTasks, ...this.recentTasks].every((other) => other === task)
    const isStored = await saveChange(task, () => (task.myToDay = !task.myToDay))
    if (isStored && isLast) this.popAndBack()
  }
}
