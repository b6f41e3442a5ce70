import { debugLog } from '#app/base/log.ts'
import type { Day } from '#app/base/time.ts'
import { VoiceRecordContext } from '#app/data/menstruation/voice-record-context.ts'
import { BaseController } from '#app/kit/controller.ts'
import { keepDraft } from '#app/kit/fields/keep-draft.ts'
import { QnRichTextEditingController } from '#app/kit/fields/rich-text-editing-controller.ts'
import { MenstruationServices } from '#app/services/records/menstruation-services.ts'
import type { DbDraft } from '#app/store/db-drafts.ts'

/** The one field of the zen mode. */
export class ZenInputController extends BaseController {
  isSending = false
  readonly field = this.own(new QnRichTextEditingController())
  private draft!: DbDraft

  override onInit() {
    const { field } = this
    this.draft = keepDraft(this, `zen ${this.currentCalendar.uuid}`, () => field.text, (text) => (field.text = text))
  }

  get hasText() {
    return this.field.text.trim() !== ''
  }

  async send(date: Day) {
    const { text } = this.field
    const recordContext = VoiceRecordContext.of({ say: text.trim() })
    this.isSending = true
    try {
      const publication = { date, recordContext, drafts: [this.draft] }
      await MenstruationServices.webSocketSendRecordContext(this.currentCalendar, publication)
      // What was written in the meantime stays.
      this.field.text = this.field.text.replace(text, '')
    } catch (error) {
      // The service has told the user, and the text is still there.
      debugLog('Nothing was published', { error, tag: 'timeline' })
    }
    this.isSending = false
  }
}
