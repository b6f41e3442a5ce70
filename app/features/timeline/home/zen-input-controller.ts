/*
 * Sends what is written in a single field as a record for the open page's day. The text is also
 * kept as a draft, which is handed over with the publication. Sending works on a copy of text and
 * task taken at the start, so that the field can be used meanwhile, and `finish` removes just what
 * was sent.
 */
import { debugLog } from '#app/base/log.ts'
import type { Day } from '#app/base/time.ts'
import { EventOperationItem } from '#app/data/app-events/event-operation-item.ts'
import type { OperationItem } from '#app/data/community/operation-item.ts'
import { VoiceRecordContext } from '#app/data/menstruation/voice-record-context.ts'
import { keepText } from '#app/features/publish/index.ts'
import { BaseController } from '#app/kit/controller.ts'
import { QnRichTextEditingController } from '#app/kit/fields/rich-text-editing-controller.ts'
import { isSeen } from '#app/kit/navigation/in-front.ts'
import { openWith } from '#app/kit/navigation/open-with.ts'
import { timeToWriteOn } from '#app/services/records/day-pages.ts'
import type { DbDraft } from '#app/store/db-drafts.ts'

/** The first page needn't wait for them. */
const loadServices = () => import('#app/services/records/menstruation-services.ts')

/** The one field of the zen mode. */
export class ZenInputController extends BaseController {
  isSending = false
  /** The growth task that is being done. */
  task?: OperationItem
  readonly field = this.own(new QnRichTextEditingController())
  private draft!: DbDraft

  override onInit() {
    this.draft = keepText(this, this.field)
    // The event may reach several listeners, so the task is taken only while this page is seen.
    this.eventListen(EventOperationItem, ({ item }) => isSeen(this) && (this.task = item))
  }

  get hasText() {
    return this.field.text.trim() !== ''
  }

  async send(page: Day) {
    const { task, field: { text } } = this
    const recordContext = VoiceRecordContext.of({ say: text.trim() })
    const publication = { date: timeToWriteOn(page), recordContext, operation: task, drafts: [this.draft] }
    this.isSending = true
    try {
      const record = await openWith(loadServices, ({ MenstruationServices }) =>
        MenstruationServices.webSocketSendRecordContext(this.currentCalendar, publication),
      )
      // Without a record the text and the task stay for another try.
      if (record) this.finish(text, task)
    } catch (error) {
      // The service has told the user, and the text is still there.
      debugLog('Nothing was published', { error, tag: 'timeline' })
    }
    // Reached after success and failure alike, since the error is caught above.
    this.isSending = false
  }

  /** What was written in the meantime stays. */
  private finish(text: string, task?: OperationItem) {
    // A task chosen during sending is another object and stays.
    if (this.task === task) this.task = undefined
    // Removes the first occurrence only: with "abc" sent and "abc def" in the field, " def" is
    // left. If the sent text is no longer found, the field stays as it is.
    this.field.text = this.field.text.replace(text, '')
  }
}
