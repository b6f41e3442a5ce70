/*
 * Runs the form that makes a new topic or tag, or edits one that exists. On opening, the form is
 * filled from the tag or with defaults, and a copy is kept against which later changes are
 * measured; a kept draft goes on top of that. The template sheet, the tag picker and the socket's
 * answers all write into the same reactive form. Saving checks the form, passes all of it or just
 * the differences to saveTopic, and once that has given an id ends the draft, fires the event and
 * closes with the stored row.
 */
import { shallowReactive } from 'vue'
import type { Color } from '#app/base/colors.ts'
import { eventBus } from '#app/base/events.ts'
import { getUserId } from '#app/base/login.ts'
import { EventThimbrelNotesAddPages } from '#app/data/app-events/event-thimbrel-notes-add-pages.ts'
import { getCalendar } from '#app/data/calendar/db-apps-calendar.ts'
import { tagOfPage } from '#app/data/tag/calendar-tags.ts'
import { dbTags, type DbTags } from '#app/data/tag/db-tags.ts'
import { builtInPages } from '#app/data/tag/default-themes.ts'
import { getThemePages } from '#app/data/tag/notes-pages.ts'
import { saveTopic, type TopicType } from '#app/data/tag/save-topic.ts'
import { DbTagType } from '#app/data/tag/tag-keys.ts'
import { ThemesTemplate } from '#app/data/tag/tag-topic.ts'
import { BaseController } from '#app/kit/controller.ts'
import { snackbar } from '#app/kit/feedback/snackbar.ts'
import { changesOf } from '#app/kit/fields/changes-of.ts'
import { keepDraft } from '#app/kit/fields/keep-draft.ts'
import { tryToStore } from '#app/kit/save-change.ts'
import { WebSocketController } from '#app/link/socket/web-socket-controller.ts'
import { joinValues } from '#app/store/merge.ts'
import { getRelatedWords } from '#app/services/tags/keyword-counts.ts'
import { onShowSelectedTag } from '#app/features/tag-picker/index.ts'
import { showFunctionBottomSheet } from '../templates/choose-template.ts'
import { cardOf, type FunctionCardInfo } from '../templates/function-cards.ts'
import { freeName } from './free-name.ts'
import { TopicCreateResponseModel } from './topic-create-response-model.ts'

export interface TopicEditing {
  /** Without it a topic is meant. */
  tagType?: TopicType
  /** The one to edit. */
  tag?: DbTags
}

interface TopicForm {
  name: string
  emoji: string
  color?: Color
  keywords: readonly string[]
  template?: ThemesTemplate
}

/** Makes a topic of the notes, or a tag for photos, or edits one. */
export class TopicCreateController extends BaseController<TopicEditing | undefined, DbTags> {
  /**
   * Shallow, so only the assignment of a property is noticed: keywords are replaced by a new
   * array, not changed in place.
   */
  readonly form = shallowReactive<TopicForm>({ name: '', emoji: '✨', color: undefined, keywords: [], template: undefined })
  isSaving = false
  /** Offered for the topic's keywords. */
  private relatedTags: readonly string[] = []
  /**
   * The form as it was opened, without the draft. Both the draft and an edit's save hold only what
   * differs from it.
   */
  private before!: TopicForm
  /**
   * The tag's page id at opening; store() compares it with the present one.
   */
  private pageId?: string
  private endDraft = () => {}

  override onInit() {
    const { tag, tagType, form } = this
    // Names are checked and the topic is saved in the tag's own calendar, which needn't be the
    // current one.
    if (tag) this.currentCalendar = getCalendar(tag.calendarUuid)!
    if (tag) Object.assign(form, formOf(tag))
    else if (tagType === DbTagType.userTags) form.template = ThemesTemplate.tags
    // Copied after the form is filled and before the draft is set up, so that what a draft brings
    // back still counts as a change.
    this.before = { ...form }
    this.pageId = tag?.getPageUuid()
    // Each edited tag has a draft of its own, and new ones have one per type and calendar, so that
    // no draft turns up in another form.
    const name = tag ? `topic ${tag.calendarUuid} ${tag.uuid}` : `new ${tagType} ${this.currentCalendar.uuid}`
    const read = () => ({ ...changesOf(form, this.before), before: this.before.keywords })
    const draft = keepDraft(this, name, read, ({ before = form.keywords, ...changes }) => {
      // A three-way merge: the draft's old keywords are the base. If the draft didn't touch them,
      // ours equals the base and the tag's present keywords stand.
      const keywords = joinValues({ known: [before], ours: changes.keywords ?? before, theirs: form.keywords })
      Object.assign(form, changes, { keywords })
    })
    this.endDraft = () => void draft.keep('')
    this.own(WebSocketController.businessInstance.addListener(TopicCreateResponseModel, (answer) => this.addKeywords(answer.selectedTags)))
    return tag && this.findRelated(tag)
  }

  /** Who goes on with what he began last time has chosen already. */
  override onReady() {
    if (!this.isEdit && !this.form.name) return this.chooseTemplate()
  }

  /** Who leaves an edit doesn't want it; what the phone itself ended is there again. */
  override onClose() {
    if (this.isEdit) this.endDraft()
  }

  get tag() {
    return this.argv?.tag
  }

  get tagType(): TopicType {
    return this.argv?.tagType ?? DbTagType.userTheme
  }

  get isTopic() {
    return this.tagType === DbTagType.userTheme
  }

  get isEdit() {
    return this.tag !== undefined
  }

  /** What it is called in the page's texts. */
  get kind() {
    return this.isTopic ? '主题' : '标签'
  }

  get card() {
    return this.form.template && cardOf(this.form.template)
  }

  /** Names that everybody knows stay. */
  get nameReadOnly() {
    const { tag } = this
    return tag !== undefined && (tag.isDefaultTheme() || tag.isFixedTheme() || builtInPages.includes(tag.name))
  }

  async chooseTemplate() {
    const card = await showFunctionBottomSheet(this)
    if (card) this.onCreateTopicForTemplate(card)
  }

  onCreateTopicForTemplate({ template, title, requiresName }: FunctionCardInfo) {
    const { form } = this
    form.template = template
    // A name that was typed stays. If the title is taken, freeName counts from 2: 倒计时 becomes
    // 倒计时2.
    if (!requiresName && !form.name.trim()) form.name = freeName(title, (name) => this.isTaken(name))
  }

  async showTagSelectionView() {
    const chosen = await onShowSelectedTag(this, {
      tagType: DbTagType.voiceRecord,
      title: '搜索或创建新标签',
      hintText: '创建新标签',
      offered: this.relatedTags,
      isSave: true,
    })
    // The newly chosen come first, and a Set keeps the first of equal names: b, c chosen on top of
    // a, b gives b, c, a.
    this.form.keywords = [...new Set([...chosen.map(({ name }) => name), ...this.form.keywords])]
  }

  removeTag(name: string) {
    this.form.keywords = this.form.keywords.filter((keyword) => keyword !== name)
  }

  /** The page stays open until the topic is stored. */
  async onSave() {
    const refusal = this.findRefusal()
    if (refusal) return snackbar('错误', refusal)
    if (this.isSaving) return
    // Set before the first await, so that a second press already finds it.
    this.isSaving = true
    await tryToStore(() => this.store())
    this.isSaving = false
  }

  private findRefusal() {
    const { kind, form, isEdit, isTopic } = this
    const name = form.name.trim()
    if (!name) return `请输入${kind}名称`
    // An edit isn't checked here, as its own unchanged name would count as taken; for it,
    // saveTopic's missing id tells of a clash.
    if (!isEdit && this.isTaken(name)) return `${kind}已存在`
    if (isTopic && !form.template) return '请选择模板'
    return undefined
  }

  private async store() {
    const { form, before, tag, tagType, isEdit, pageId } = this
    const { uuid: calendarUuid, remoteId: calendarId = 0 } = this.currentCalendar
    const entered = { ...form, name: form.name.trim() }
    // An edit passes on only the fields that were changed, so an untouched name can't undo
    // somebody else's renaming.
    const choice = isEdit ? changesOf(entered, before) : entered
    const place = { calendarUuid, calendarId, userId: getUserId() }
    // Somebody may have given it another name meanwhile.
    const hasMoved = pageId !== tag?.getPageUuid()
    // If the tag has another page id by now, the edit goes to the tag that bears the old one, or
    // to this one if there is none. A new topic has neither id and so no localId.
    const edited = (hasMoved && pageId && tagOfPage(calendarUuid, pageId)) || tag
    const localId = await saveTopic({ ...place, type: tagType, localId: edited?.localId, choice, before: tag && before.keywords })
    // Returns before the draft is ended, so page and draft both outlast a refusal.
    if (!localId) return snackbar('错误', '主题已存在')
    const saved = (await dbTags.get(localId))!
    this.endDraft()
    eventBus.fire(new EventThimbrelNotesAddPages(saved))
    this.popAndBack(saved)
    snackbar('提示', isEdit ? '修改完成啦~' : '创建成功啦~', { duration: 1000 })
  }

  private isTaken(name: string) {
    return getThemePages(this.currentCalendar).contains(name)
  }

  private addKeywords(names: readonly string[]) {
    // Proposals go behind the keywords that are there; those already in the list add nothing.
    this.form.keywords = [...new Set([...this.form.keywords, ...names])]
  }

  private async findRelated({ calendarUuid, name }: DbTags) {
    // Until this is answered, the picker is offered an empty list.
    this.relatedTags = await getRelatedWords(calendarUuid, name)
  }
}

/**
 * Doubled keywords are dropped before the copy for comparison is taken, so that this alone is no
 * change.
 */
function formOf(tag: DbTags): TopicForm {
  const { keywords, template } = tag.getTopicKeyword()
  return { name: tag.name, emoji: tag.getEmoji() ?? '✨', color: tag.getColor(), keywords: [...new Set(keywords)], template }
}
