import { shallowReactive } from 'vue'
import { CountdownDaysCardType } from '#app/data/events/countdown-event.ts'
import { DbCalendarEvent, EventType } from '#app/data/events/db-calendar-event.ts'
import { RepeatAttribute } from '#app/data/events/repeat/repeat-attribute.ts'
import { RepeatUnit } from '#app/data/events/repeat/repeat-unit.ts'
import type { DbTags } from '#app/data/tag/db-tags.ts'
import { TagTopic } from '#app/data/tag/tag-topic.ts'
import { BaseController } from '#app/kit/controller.ts'
import { snackbar } from '#app/kit/feedback/snackbar.ts'
import { keepDraft } from '#app/kit/fields/keep-draft.ts'
import { saveChange } from '#app/kit/save-change.ts'
import type { DbDraft } from '#app/store/db-drafts.ts'
import { draftOf, eventTimeOf, formOf, newForm, restoreDraft, writeForm } from './countdown-form.ts'

export interface CountdownCreation {
  /** The page of the notes through which the countdowns were reached. */
  page?: DbTags
  /** The name of the new countdown's category. */
  category?: string
  /** The one to edit. */
  event?: DbCalendarEvent
  /** The advanced settings are open from the beginning. */
  isAdvanced?: boolean
}

const newTitles: Record<CountdownDaysCardType, string> = {
  countdownDay: '创建倒计时',
  birthday: '创建生日',
  memorial: '创建纪念日',
}

/** Makes a countdown, a birthday or a memorial day, or edits one. Nothing of it changes before it is saved. */
export class CountdownCreateController extends BaseController<CountdownCreation> {
  readonly form = shallowReactive(newForm())
  isSaving = false
  private event!: DbCalendarEvent
  private before = newForm()
  private draft!: DbDraft

  override onInit() {
    const { event, category } = this.argv
    // A stored countdown stays in its calendar, from wherever it was opened.
    if (event) this.current = event.userIndex ?? this.current
    this.event = event ?? newCountdown(this.currentCalendar)
    this.before = event ? formOf(event) : newForm(category)
    Object.assign(this.form, this.before)
    const name = event ? `countdown ${event.uuid}` : `new countdown ${this.currentCalendar.uuid}`
    this.draft = keepDraft(this, name, () => draftOf(this.form, this.before), (kept) => restoreDraft(this.form, kept))
  }

  /** Who leaves an edit doesn't want it; what the phone itself ended is there again. */
  override onClose() {
    if (this.isEditing) void this.draft.keep('')
  }

  get isEditing() {
    return this.argv.event !== undefined
  }

  get title() {
    return this.isEditing ? '编辑' : newTitles[this.form.cardType]
  }

  get isBirthday() {
    return this.form.cardType === CountdownDaysCardType.birthday
  }

  /** With the event time, from which the pickers start. */
  get rule() {
    return RepeatAttribute.of({ ...this.form.rule, eventTime: eventTimeOf(this.form) })
  }

  changeRule(changes: Partial<RepeatAttribute>) {
    const { eventTime } = this.form.rule
    this.form.rule = RepeatAttribute.of({ ...this.form.rule, ...changes, eventTime })
  }

  /** What the pages of the category offer, and the one that is chosen. */
  get categories() {
    const { keywords } = this.argv.page?.getTopicKeyword() ?? new TagTopic()
    return [...new Set([...keywords, this.form.category])].filter(Boolean)
  }

  async onSave() {
    if (this.isSaving) return
    if (!this.form.title.trim()) return snackbar('提示', '请输入标题')
    this.isSaving = true
    const isSaved = (await this.keepCategory()) && (await this.store())
    this.isSaving = false
    if (isSaved) this.popAndBack()
  }

  /** Whoever saves a countdown wants it, also when somebody deleted it meanwhile. */
  private store() {
    const { event, form, draft } = this
    const write = () => {
      event.isDelete = false
      writeForm(event, form, this.isEditing ? this.before : undefined)
      this.fileOnPage()
    }
    return saveChange(event, write, { drafts: [draft] })
  }

  private fileOnPage() {
    const { page } = this.argv
    const pageId = page?.localId ? page.getCategoryUniqueId({ prefix: false }) : undefined
    if (pageId) this.event.themeUuids = [...new Set([...this.event.themeUuids, pageId])]
  }

  /** A new category is one of the page's from now on. */
  private async keepCategory() {
    const { page } = this.argv
    const { category } = this.form
    const topic = page?.findAttr(TagTopic)
    if (!page || !topic || !category || topic.keywords.includes(category)) return true
    return saveChange(page, () => addKeyword(page, category))
  }
}

export function addKeyword(page: DbTags, name: string) {
  const topic = page.getTopicKeyword()
  topic.addKeyword([name])
  page.setAttrObj(topic)
}

const newCountdown = ({ uuid, remoteId = 0 }: { uuid: number; remoteId?: number }) =>
  DbCalendarEvent.of({
    calendarUuid: uuid,
    calendarId: remoteId,
    eventType: [EventType.countdownDays],
    repeatUnit: RepeatUnit.year,
    remark: '',
  })
