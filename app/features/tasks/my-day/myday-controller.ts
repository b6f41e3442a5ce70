import type { DbCalendarEvent } from '#app/data/events/db-calendar-event.ts'
import { BaseController } from '#app/kit/controller.ts'
import { followDay } from '#app/kit/follow-day.ts'
import { FollowedRows } from '#app/kit/lists/more-rows.ts'
import { showPlatformModalBottomSheet } from '#app/kit/sheet/sheet.ts'
import { calendarsOfUser, tasksOfToday } from '#app/services/tasks/task-lists.ts'
import { liveInPortions } from '#app/store/live-portions.ts'
import { suggestions } from './suggestions.ts'

/** What the user has before him today, in all his calendars. */
export class MydayController extends BaseController {
  myDayTasks: readonly DbCalendarEvent[] = []
  reading?: FollowedRows

  override onInit() {
    this.own(followDay(() => this.refreshController()))
    this.addEver(() => calendarsOfUser().join(), () => this.refreshController())
  }

  override onClose() {
    this.reading?.dispose()
  }

  refreshController() {
    this.reading?.dispose()
    const tasks = tasksOfToday(calendarsOfUser())
    this.reading = new FollowedRows(() => liveInPortions(tasks, (tasks) => (this.myDayTasks = tasks)))
  }

  showRecommendTask() {
    return showPlatformModalBottomSheet(suggestions, { prevController: this })
  }
}
