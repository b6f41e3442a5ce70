/*
 * Lists a calendar's memos and stores what the editor answers. A new memo and an existing one both
 * go to '/text-editor' with their arguments and wait there; no answer means that there is nothing
 * to store. `store` joins an answer with what the note holds by then, and empties the drafts only
 * after the save.
 */
import { writeJson } from '#app/base/json.ts'
import { filesIn } from '#app/data/document/files-in.ts'
import { DbCalendarEvent, EventType } from '#app/data/events/db-calendar-event.ts'
import { followEntry } from '#app/data/file/calendar-files.ts'
import { deleteFile } from '#app/data/file/local-copy.ts'
import { modeOfEdited } from '#app/data/record/storage-mode.ts'
import { BaseController } from '#app/kit/controller.ts'
import { QueryRows } from '#app/kit/lists/query-rows.ts'
import { toNamed } from '#app/kit/navigation/routes.ts'
import { saveChange } from '#app/kit/save-change.ts'
import { listForNotes } from '#app/services/tasks/task-service.ts'
import { draftNamed } from '#app/store/db-drafts.ts'
import { isSame, joinValues } from '#app/store/merge.ts'
import { draftNames } from './draft-names.ts'
import { TextEditorArguments } from './text-editor-arguments.ts'
import { writtenIn } from './written-in.ts'

/** The memos of a calendar. */
export class NotesController extends BaseController {
  notes!: QueryRows<DbCalendarEvent>

  override onInit() {
    this.notes = this.own(new QueryRows(listForNotes(this.currentCalendar)))
  }

  /** A new memo that the app's end cut off isn't in the list: its writer would take it for lost. */
  override onReady() {
    const { words, files } = draftNames(this.currentCalendar)
    // The files have a draft of their own, so a memo with a picture and no words is found too.
    if (draftNamed(words).value || draftNamed(files).value) return this.onNewNotes()
  }

  async onNewNotes() {
    const given = TextEditorArguments.of({ title: '新建备忘录', isShowEditorTitle: true })
    const written = await toNamed('/text-editor', { prevController: this, argv: given })
    if (!written) return
    const { uuid: calendarUuid, remoteId: calendarId = 0 } = this.currentCalendar
    // The row is made only after the answer, so a page that is left without one leaves no trace in
    // the list.
    await this.store(DbCalendarEvent.of({ calendarId, calendarUuid, eventType: [EventType.notes] }), written)
  }

  async openEditNotes(note: DbCalendarEvent) {
    const given = TextEditorArguments.of({
      value: writtenIn(note),
      subTitle: note.title ?? '',
      editItem: note,
      readOnly: true,
      isShowEditorTitle: true,
      onDelete: () => this.delete(note),
    })
    const written = await toNamed('/text-editor', { prevController: this, argv: given })
    if (written) await this.store(note, written)
  }

  private delete(note: DbCalendarEvent) {
    // The row stays and is only marked; a later `store` takes the mark off again.
    return saveChange(note, () => (note.isDelete = true))
  }

  /** What can't be stored is there again when the note is opened the next time. */
  private async store(note: DbCalendarEvent, { subTitle, value, drafts, attachFiles }: TextEditorArguments) {
    // Read before the wait below, as the state that the edit was made against. With "周六买菜" known
    // and unchanged here, and "周日买菜" stored meanwhile, the join gives "周日买菜".
    const { title, remark } = note
    // A memo that was only read isn't saved, so its time of change stays. Its drafts and files are
    // still seen to below.
    const isChanged = subTitle !== (title ?? '') || !isSame(value, writtenIn(note))
    const files = await followEntry(filesIn(value), modeOfEdited(note, this.currentCalendar.getStorageModel()))
    // Another phone may have changed the note since.
    const write = () =>
      Object.assign(note, {
        title: joinValues({ known: [title], ours: subTitle, theirs: note.title }),
        remark: joinValues({ known: [remark], ours: writeJson(value), theirs: note.remark }),
        isDelete: false,
      })
    // A failed save ends here, before the drafts are emptied.
    if (isChanged && !(await saveChange(note, write, { drafts, files }))) return
    for (const draft of drafts) await draft.keep('')
    for (const file of attachFiles) await deleteFile(file)
  }
}
