import { dbCalendarEvents, type DbCalendarEvent } from '#app/data/events/db-calendar-event.ts'
import { dbTags } from '#app/data/tag/db-tags.ts'
import { BaseController } from '#app/kit/controller.ts'
import { QueryRows } from '#app/kit/lists/query-rows.ts'
import { TagServices } from '#app/services/tags/tag-services.ts'
import { tasksIn } from '#app/services/tasks/task-lists.ts'
import { liveQuery } from '#app/store/live-query.ts'

/** The calendar's own lists with their numbers, and the tasks that are looked for. */
export class CalendarTaskCategoryController extends BaseController {
  search = ''
  found?: QueryRows<DbCalendarEvent>
  /** By the name of the list; open and done alike. */
  tagTaskCounts: ReadonlyMap<string, number> = new Map()

  override onInit() {
    this.addEver(() => this.search.trim(), (text) => this.find(text))
    this.refreshController()
  }

  get calendarTags() {
    return TagServices.getCalendarInstance({ prev: this }).getUserAllTags()
  }

  /** Counts now, and whenever a task or a list changes. */
  private refreshController() {
    const count = () => this.countTasks()
    this.own(liveQuery([dbCalendarEvents, dbTags], count, (counts) => (this.tagTaskCounts = counts)))
  }

  private async countTasks() {
    const tasks = tasksIn([this.currentCalendar.uuid])
    const count = async (name: string) => [name, await tasks.where(({ tags }) => tags.has(name)).count()] as const
    return new Map(await Promise.all(this.calendarTags.map(({ name }) => count(name))))
  }

  private find(text: string) {
    this.drop(this.found)
    const titles = tasksIn([this.currentCalendar.uuid]).where(({ title }) => title.contains(text)).sort('-sort', '-updatedAt')
    this.found = text ? this.own(new QueryRows(titles)) : undefined
  }
}
