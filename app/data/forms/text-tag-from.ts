import { PromptsForm } from './prompts-form.ts'

/** Tags, stored as one text with a "," between them. */
export class TextTagFrom extends PromptsForm {
  override getSearchWord() {
    return this.textEditingController.text.split(',').filter(Boolean)
  }
}
