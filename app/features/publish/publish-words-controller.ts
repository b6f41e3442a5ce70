import { VoiceButtonController } from '#app/features/voice/index.ts'
import type { DbDraft } from '#app/store/db-drafts.ts'
import { keepText } from './text-draft.ts'

/** What the user types or says. It is there with the page, before anything can become of it. */
export class PublishWordsController extends VoiceButtonController {
  draft!: DbDraft

  override onInit() {
    this.draft = keepText(this, this.textController)
    return super.onInit()
  }
}
