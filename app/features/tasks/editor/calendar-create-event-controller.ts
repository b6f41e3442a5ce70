import { getUserId } from '#app/base/login.ts'
import { dayStart, type Day } from '#app/base/time.ts'
import { DbCalendarEvent, EventType } from '#app/data/events/db-calendar-event.ts'
import { RepeatAttribute } from '#app/data/events/repeat/repeat-attribute.ts'
import type { DbTags } from '#app/data/tag/db-tags.ts'
import { BaseController } from '#app/kit/controller.ts'
import { keepDraft } from '#app/kit/fields/keep-draft.ts'
import { saveChange } from '#app/kit/save-change.ts'
import { TagServices } from '#app/services/tags/tag-services.ts'
import { otherList } from '#app/services/tasks/task-lists.ts'
import type { DbDraft } from '#app/store/db-drafts.ts'
import { otherListIfMissing } from './other-list.ts'
import { saveToEvent } from './task-settings.ts'

/** What is known of a task before it is written. */
export interface NewTask {
  /** The list on show; a list of the app's own is none to put a task into. */
  list?: DbTags
  deadline?: Day
}

/** Writes a new task down. */
export class CalendarCreateEventController extends BaseController<NewTask | undefined, DbCalendarEvent> {
  text = ''
  selectedTag?: DbTags
  /** The lists stand in the place of the text. */
  isShowTags = false
  isSaving = false
  private draft!: DbDraft

  override onInit() {
    const { list } = this.argv ?? {}
    if (!list?.isSystemType()) this.selectedTag = list
    this.draft = keepDraft(this, `task ${this.currentCalendar.uuid}`, () => this.text, (text) => (this.text = text))
  }

  get rule() {
    const { deadline } = this.argv ?? {}
    return RepeatAttribute.of({ deadTime: deadline && dayStart(deadline) })
  }

  get tagOptions() {
    return TagServices.getCalendarInstance({ prev: this }).getUserAllTags()
  }

  get listName() {
    return this.selectedTag?.name || otherList
  }

  /** The chosen list is left by choosing it again. */
  onTagsOptionOnTap(tag: DbTags) {
    this.selectedTag = tag === this.selectedTag ? undefined : tag
    this.isShowTags = false
  }

  async saveDb() {
    const title = this.text.trim()
    if (!title || this.isSaving) return
    this.isSaving = true
    const { uuid: calendarUuid, remoteId: calendarId = 0 } = this.currentCalendar
    const place = { calendarUuid, calendarId, userId: getUserId() }
    const task = DbCalendarEvent.of({ ...place, formName: 'calendar_task', title, eventType: [EventType.task], tags: [this.listName] })
    const files = this.selectedTag ? [] : otherListIfMissing(place)
    const isStored = await saveChange(task, () => saveToEvent(task, this.rule), { files, drafts: [this.draft] })
    this.isSaving = false
    if (!isStored) return
    this.text = ''
    this.popAndBack(task)
  }
}
