import { toBoolean, toText, type JsonMap } from '#app/base/json.ts'
import { documentIn, type Operation } from '#app/data/document/document.ts'
import type { DbCalendarEvent } from '#app/data/events/db-calendar-event.ts'
import type { DbFileInfo } from '#app/data/file/db-file-info.ts'
import type { DbDraft } from '#app/store/db-drafts.ts'

/** What the editor of notes is given, and what it answers with when it is left. */
export class TextEditorArguments {
  /** Stands in the bar. */
  title = ''
  value: Operation[] = []
  /** The note's own title. */
  subTitle = ''
  isShowEditorTitle = false
  readOnly = false
  onDelete?: () => unknown
  /** The note that is written anew: the page follows what others make of it. */
  editItem?: DbCalendarEvent
  /** What was put in. Whoever stores the document deletes those that it doesn't show after all. */
  attachFiles: readonly DbFileInfo[] = []
  /** End with the save of the document. */
  drafts: readonly DbDraft[] = []

  static of(values: Partial<TextEditorArguments>) {
    return Object.assign(new TextEditorArguments(), values)
  }

  static fromJson(json: JsonMap) {
    return TextEditorArguments.of({
      title: toText(json.title) ?? '',
      subTitle: toText(json.subTitle) ?? '',
      isShowEditorTitle: toBoolean(json.isShowEditorTitle) ?? false,
      readOnly: toBoolean(json.readOnly) ?? false,
      value: documentIn(toText(json.value)) ?? [],
    })
  }
}
