import { eventBus } from '#app/base/events.ts'
import { debugLog } from '#app/base/log.ts'
import { EventPinChangeMenstruation } from '#app/data/app-events/record-events.ts'
import type { DbMenstruation } from '#app/data/menstruation/db-menstruation.ts'
import { DbTagAttribute } from '#app/data/tag/tag-keys.ts'
import { BaseController } from '#app/kit/controller.ts'
import ConfirmDialog from '#app/kit/dialog/ConfirmDialog.vue'
import { confirm, showDialog } from '#app/kit/dialog/dialog.ts'
import { snackbar } from '#app/kit/feedback/snackbar.ts'
import { keepDraft } from '#app/kit/fields/keep-draft.ts'
import { painted } from '#app/kit/frames.ts'
import { softly } from '#app/kit/lists/soft-scroll.ts'
import { tryToStore } from '#app/kit/save-change.ts'
import { MenstruationServices } from '#app/services/records/menstruation-services.ts'
import { cacheNow, cacheSet } from '#app/store/db-cache.ts'
import type { DbDraft } from '#app/store/db-drafts.ts'
import { FollowUpNotes } from '../follow-ups/follow-up-notes.ts'
import { carryDrafts } from './earlier-drafts.ts'
import { RecordEditor } from './record-editor.ts'
import { saveEdit } from './save-edit.ts'

const showTimelineGuide = 'showTimelineGuide'

/** The page of one record, which is read, edited, continued and cared for there. */
export class EventDetailController extends BaseController<DbMenstruation> {
  editor!: RecordEditor
  notes!: FollowUpNotes
  /** The follow-up note that is being written; both fields of the page show it. */
  commentText = ''
  isCommentInputActive = false
  /** The share of the page's own field for notes that is out of sight, 0 to 1. */
  textInputHiddenRatio = 0
  /** Holds what the page shows, as long as it is open. */
  scroller?: HTMLElement
  private isSubmitting = false
  private isDeletedHere = false
  private noteDraft!: DbDraft

  override onInit() {
    const { event } = this
    void carryDrafts()
    this.editor = new RecordEditor(event)
    this.editor.keep(this)
    this.noteDraft = keepDraft(this, `note ${event.uuid}`, () => this.note, (note) => (this.commentText = note))
    this.notes = this.own(new FollowUpNotes(event, event.calendarUuid))
    this.notes.load()
    this.addEver(() => this.fate, () => this.followDeletion())
    if (this.routeEntry?.props.initialEditorMode) return this.editor.open()
  }

  /** The record that was opened; it may be a follow-up note. */
  get event() {
    return this.argv
  }

  get photos() {
    return this.event.voiceRecordContext.images
  }

  /** What concerns the whole family is kept with the first record; a note whose record is gone stands alone. */
  get rootEvent() {
    return this.notes.rootEvent ?? this.event
  }

  get isTop() {
    return this.rootEvent.isTop()
  }

  get isFollowUpEvent() {
    return cacheNow<boolean>(DbTagAttribute.isFollowUpEvent) ?? true
  }

  get showTimelineGuide() {
    return cacheNow<boolean>(showTimelineGuide) ?? true
  }

  toggleFollowUp() {
    return cacheSet(DbTagAttribute.isFollowUpEvent, !this.isFollowUpEvent)
  }

  hideTimelineGuide() {
    return cacheSet(showTimelineGuide, false)
  }

  async onCommentSubmit() {
    const text = this.commentText
    if (!text.trim()) return this.onCommentCancel()
    if (this.isSubmitting) return
    this.isSubmitting = true
    const note = await this.sendNote(text)
    this.isSubmitting = false
    if (!note) return
    // What was typed in the meantime stays.
    this.commentText = this.commentText.replace(text, '')
    this.isCommentInputActive = false
    this.notes.add(note)
    await painted()
    await this.scrollTo(note)
  }

  onCommentCancel() {
    this.commentText = ''
    this.isCommentInputActive = false
  }

  async onSetTop() {
    const { rootEvent } = this
    const isTop = !rootEvent.isTop()
    if (!(await saveEdit(rootEvent, () => rootEvent.setTop(isTop)))) return
    eventBus.fire(new EventPinChangeMenstruation(rootEvent))
    snackbar('操作成功', isTop ? '已置顶' : '已取消置顶', { icon: 'push_pin' })
  }

  /** Answers whether the place is stored. */
  onChangeLocation(name: string) {
    const { event } = this
    return saveEdit(event, () => (event.locationName = name))
  }

  async onDeleteAudio() {
    const { event } = this
    if (!(await confirmDeletion('删除确认', '确定要删除这段录音吗？此操作无法撤销。'))) return
    await saveEdit(event, () => {
      const context = event.voiceRecordContext
      context.audioPath = ''
      event.recordType = context.getRecordType()
      event.updateContext()
    })
  }

  /** Answers whether the record is deleted. */
  async onDeleteEvent() {
    const { event } = this
    if (!(await confirmDeletion('重要提示', '确定要删除这条记录吗？此操作无法撤销。'))) return false
    this.isDeletedHere = true
    return (this.isDeletedHere = await tryToStore(() => event.delete(), '删除失败，请重试'))
  }

  /** Asked before the page closes: an edit isn't lost by a touch on the edge of the screen. */
  async mayLeave() {
    if (!this.editor.edit) return true
    const props = { title: '保存修改吗？', content: '', confirm: '保存', cancel: '不保存' }
    const isToSave = await showDialog(ConfirmDialog, { props })
    if (isToSave) await this.editor.onFinishContextEditing()
    if (isToSave === false) this.editor.onCancelContextEditor()
    return !this.editor.edit
  }

  /** Brings the follow-up note into view. On a long way notes turn out higher than expected: it is leapt over. */
  private async scrollTo({ uuid }: DbMenstruation) {
    const note = this.scroller?.querySelector(`[data-uuid="${uuid}"]`)
    if (!note) return
    if (Math.abs(note.getBoundingClientRect().top) > 3 * innerHeight) {
      note.scrollIntoView({ block: 'nearest', behavior: 'instant' })
      await painted()
    }
    note.scrollIntoView({ block: 'nearest', behavior: softly() })
  }

  /** The service tells the user what went wrong. */
  private async sendNote(text: string) {
    try {
      return await MenstruationServices.websocketSendCommentContext(text, this.rootEvent, { drafts: [this.noteDraft] })
    } catch (error) {
      debugLog('A follow-up note was not stored', { error, tag: 'detail' })
      return undefined
    }
  }

  private get note() {
    return this.event.isDelete || !this.commentText.trim() ? undefined : this.commentText
  }

  private get isWriting() {
    return Boolean(this.editor.edit ?? this.commentText.trim())
  }

  /** What becomes of the page when somebody else deletes the record. */
  private get fate() {
    if (!this.event.isDelete || this.isDeletedHere) return 'stays'
    return this.isWriting ? 'waits' : 'ends'
  }

  private followDeletion() {
    if (this.fate === 'stays') return
    const isWaiting = this.fate === 'waits'
    snackbar('提示', isWaiting ? '这条记录已在别处删除，你正在写的内容还在' : '这条记录已在别处删除')
    if (!isWaiting) this.popAndBack()
  }
}

const confirmDeletion = (title: string, text: string) =>
  confirm(title, text, { confirm: '删除', isDangerous: true, isPersistent: true })
