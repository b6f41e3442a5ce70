/*
 * Keeps today's tasks from the user's calendars in one set of live rows. The rows are built anew
 * when the day or the set of calendars changes, and the suggestions open as a sheet above them.
 */
import type { DbCalendarEvent } from '#app/data/events/db-calendar-event.ts'
import { BaseController } from '#app/kit/controller.ts'
import { followDay } from '#app/kit/follow-day.ts'
import { QueryRows } from '#app/kit/lists/query-rows.ts'
import { showPlatformModalBottomSheet } from '#app/kit/sheet/sheet.ts'
import { calendarsOfUser, tasksOfToday } from '#app/services/tasks/task-lists.ts'
import { suggestions } from './suggestions.ts'

/** What the user has before him today, in all his calendars. */
export class MydayController extends BaseController {
  myDayTasks?: QueryRows<DbCalendarEvent>

  override onInit() {
    this.own(followDay(() => this.refreshController()))
    // Joined into a string, the calendars are compared by content, not by array.
    this.addEver(() => calendarsOfUser().join(), () => this.refreshController())
  }

  refreshController() {
    // The old rows are given up before new ones take their place, so they don't pile up until the
    // page closes.
    this.drop(this.myDayTasks)
    this.myDayTasks = this.own(new QueryRows(tasksOfToday(calendarsOfUser())))
  }

  showRecommendTask() {
    return showPlatformModalBottomSheet(suggestions, { prevController: this })
  }
}
