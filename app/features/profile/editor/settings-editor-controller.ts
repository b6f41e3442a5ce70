import { BaseController } from '#app/kit/controller.ts'
import { keepDraft } from '#app/kit/fields/keep-draft.ts'
import type { DbDraft } from '#app/store/db-drafts.ts'

export interface TextEditing {
  title: string
  hint: string
  /** Stores the text as it was typed, together with the end of its draft, and answers whether it could. */
  onSave(text: string, draft: DbDraft): Promise<boolean>
}

export class SettingsEditorController extends BaseController<TextEditing> {
  text = ''
  private draft!: DbDraft

  override onInit() {
    this.draft = keepDraft(this, this.argv.title, () => this.text, (text) => (this.text = text))
  }

  async save() {
    if (await this.argv.onSave(this.text, this.draft)) this.popAndBack()
  }

  /** Whoever goes back has thought better of it. */
  override onClose() {
    if (this.draft.value) void this.draft.keep('')
  }
}
