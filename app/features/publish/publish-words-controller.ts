import { VoiceButtonController } from '#app/features/voice/index.ts'
import { keepDraft } from '#app/kit/fields/keep-draft.ts'
import type { DbDraft } from '#app/store/db-drafts.ts'
import { carryText } from './earlier-text.ts'

/** What the user types or says. It is there with the page, before anything can become of it. */
export class PublishWordsController extends VoiceButtonController {
  draft!: DbDraft

  override onInit() {
    const { textController } = this
    const { uuid } = this.currentCalendar
    void carryText(uuid)
    this.draft = keepDraft(this, `publish text ${uuid}`, () => textController.text, (text) => (textController.text = text))
    return super.onInit()
  }
}
