import { debugLog } from '#app/base/log.ts'
import { VoiceRecordContext } from '#app/data/menstruation/voice-record-context.ts'
import { BaseController } from '#app/kit/controller.ts'
import { keepDraft } from '#app/kit/fields/keep-draft.ts'
import { MenstruationServices } from '#app/services/records/menstruation-services.ts'
import type { DbDraft } from '#app/store/db-drafts.ts'

/** A short text becomes a record of this moment. */
export class CreateRecordController extends BaseController {
  text = ''
  private isSaving = false
  private draft!: DbDraft

  override onInit() {
    this.draft = keepDraft(this, 'quick record', () => this.text, (text) => (this.text = text))
  }

  /** Blanks alone make no record. The text stays until it is stored. */
  async onTextPublish() {
    const say = this.text.trim()
    if (!this.text || this.isSaving) return
    this.isSaving = true
    try {
      const publication = { recordContext: VoiceRecordContext.of({ say }), drafts: [this.draft] }
      if (say) await MenstruationServices.webSocketSendRecordContext(this.currentCalendar, publication)
      else await this.draft.keep('')
      this.popAndBack()
    } catch (error) {
      // The service has told the user why.
      debugLog('Nothing was published', { error, tag: 'publish' })
    } finally {
      this.isSaving = false
    }
  }
}
