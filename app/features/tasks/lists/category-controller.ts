import { dbCalendarEvents, type DbCalendarEvent } from '#app/data/events/db-calendar-event.ts'
import { BaseController } from '#app/kit/controller.ts'
import { FollowedRows } from '#app/kit/lists/more-rows.ts'
import { TagServices } from '#app/services/tags/tag-services.ts'
import { tasksIn } from '#app/services/tasks/task-lists.ts'
import { liveQuery } from '#app/store/live-query.ts'
import { liveInPortions } from '#app/store/live-portions.ts'

/** The calendar's own lists with their numbers, and the tasks that are looked for. */
export class CalendarTaskCategoryController extends BaseController {
  search = ''
  found: readonly DbCalendarEvent[] = []
  searching?: FollowedRows
  /** By the name of the list; open and done alike. */
  tagTaskCounts: ReadonlyMap<string, number> = new Map()

  override onInit() {
    this.addEver(() => this.search.trim(), (text) => this.find(text))
    const count = () => this.countTasks()
    this.addEver(() => this.calendarTags.map(({ name }) => name).join(), () => void this.refreshController())
    this.own(liveQuery([dbCalendarEvents], count, (counts) => (this.tagTaskCounts = counts)))
  }

  override onClose() {
    this.searching?.dispose()
  }

  get calendarTags() {
    return TagServices.getCalendarInstance({ prev: this }).getUserAllTags()
  }

  async refreshController() {
    this.tagTaskCounts = await this.countTasks()
  }

  private async countTasks() {
    const tasks = tasksIn([this.currentCalendar.uuid])
    const count = async (name: string) => [name, await tasks.where(({ tags }) => tags.has(name)).count()] as const
    return new Map(await Promise.all(this.calendarTags.map(({ name }) => count(name))))
  }

  private find(text: string) {
    this.searching?.dispose()
    this.searching = undefined
    if (!text) return
    const query = tasksIn([this.currentCalendar.uuid]).where(({ title }) => title.contains(text)).sort('-sort', '-updatedAt')
    this.searching = new FollowedRows(() => liveInPortions(query, (tasks) => (this.found = tasks)))
  }
}
