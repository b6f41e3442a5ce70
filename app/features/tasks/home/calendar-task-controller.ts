import { clock } from '#app/base/clock.ts'
import { today } from '#app/base/time.ts'
import type { DbCalendarEvent } from '#app/data/events/db-calendar-event.ts'
import { tagsOfType } from '#app/data/tag/calendar-tags.ts'
import type { DbTags } from '#app/data/tag/db-tags.ts'
import { DbTagType } from '#app/data/tag/tag-keys.ts'
import { BaseController } from '#app/kit/controller.ts'
import { followDay } from '#app/kit/follow-day.ts'
import { QueryRows } from '#app/kit/lists/query-rows.ts'
import { ScrollController } from '#app/kit/lists/scroll-controller.ts'
import { saveChange } from '#app/kit/save-change.ts'
import { TagServices } from '#app/services/tags/tag-services.ts'
import { loadSystemTag, systemLists, tasksOfList, type SystemList } from '#app/services/tasks/task-lists.ts'
import { cacheSet } from '#app/store/db-cache.ts'
import { openEventEditor } from '../open-task.ts'
import { TaskViewType } from './task-view-type.ts'

/** The tasks of a calendar in all their views. Its argument names the list that is shown first. */
export class CalendarTaskController extends BaseController<string | undefined> {
  viewType: TaskViewType = TaskViewType.allTask
  selectTag?: DbTags
  tasks?: QueryRows<DbCalendarEvent>
  isMenuOpen = false
  /** What is due "明天" is due "今天" one day later. */
  today = today()
  /** The rows that are there at first come in; those that follow are simply there. */
  isFirstBuild = true
  /** Where the reader is in the list. */
  scroll = new ScrollController()
  /** Follows whatever view is scrolled. */
  private readonly moves = new ScrollController()

  override onInit() {
    this.own(followDay((day) => (this.today = day)))
    return this.initSelectTag()
  }

  override onReady() {
    this.own(clock.after(500, () => (this.isFirstBuild = false)))
  }

  /** How far the bar below the views has made room. */
  get barOffset() {
    return this.moves.isReadingOn ? 162 : 0
  }

  moved(offset: number) {
    this.moves.moved(offset)
  }

  get userLists() {
    return TagServices.getCalendarInstance({ prev: this }).getUserAllTags()
  }

  async initSelectTag() {
    const lists = tagsOfType(this.currentCalendar.uuid, DbTagType.task)
    const listNamed = (wanted?: string) => lists.find(({ name }) => name === wanted)
    const own = systemLists.find((name) => name === this.argv) ?? '全部'
    this.resetSelectTag(listNamed(this.argv) ?? listNamed(own) ?? (await loadSystemTag(this.currentCalendar, own)))
  }

  async toggleSystemTag(name: SystemList) {
    this.resetSelectTag(await loadSystemTag(this.currentCalendar, name))
  }

  resetSelectTag(list: DbTags) {
    this.isMenuOpen = false
    if (this.isClosed || list === this.selectTag) return
    this.drop(this.tasks)
    const tasks = this.own(new QueryRows(tasksOfList(list)))
    Object.assign(this, { selectTag: list, tasks, scroll: new ScrollController() })
  }

  openTabViewFor(viewType: TaskViewType) {
    this.isMenuOpen = false
    this.viewType = viewType
    this.moved(0)
    void cacheSet('taskBoostrupViewKey', `TaskViewType.${viewType}`)
  }

  openTabViewTagTaskList(list: DbTags) {
    this.openTabViewFor(TaskViewType.tagTaskList)
    this.resetSelectTag(list)
  }

  /** What is written while the user looks at his day is meant for it. */
  async addTask() {
    const { viewType } = this
    const isList = viewType === TaskViewType.allTask || viewType === TaskViewType.tagTaskList
    const task = await openEventEditor(this, { list: isList ? this.selectTag : undefined })
    if (task && viewType === TaskViewType.myDay) await saveChange(task, () => (task.myToDay = true))
  }
}
