import { PromptsForm } from './prompts-form.ts'

/** Tags, stored as one text with a "," between them. */
export class TextTagFrom extends PromptsForm {
  get tags() {
    const names = this.textEditingController.text.split(',').map((name) => name.trim())
    return [...new Set(names)].filter(Boolean)
  }

  addTags(names: readonly string[]) {
    const all = new Set([...this.tags, ...names])
    this.textEditingController.text = [...all].map((name) => `${name},`).join('')
  }

  override getSearchWord() {
    return this.tags
  }
}
