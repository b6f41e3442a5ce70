/*
 * Keeps tags in the form's text controller and parses them anew on each read, so typing and
 * picking share one state. Search, display and the check for emptiness all go through tagsIn,
 * which trims, drops blanks and removes repeats.
 */
import { toText } from '#app/base/json.ts'
import { PromptsForm } from './prompts-form.ts'

/** Tags, stored as one text with a "," between them. */
export class TextTagFrom extends PromptsForm {
  get tags() {
    return tagsIn(this.textEditingController.text)
  }

  addTags(names: readonly string[]) {
    // A Set keeps the order of first insertion, so typed tags stay in front.
    const all = new Set([...this.tags, ...names])
    this.textEditingController.text = [...all].map((name) => `${name},`).join('')
  }

  override getSearchWord() {
    return this.tags
  }

  override getDisplayFormatValue(value: unknown) {
    return super.getDisplayFormatValue(tagsIn(toText(value) ?? ''))
  }

  protected override isEmpty() {
    return !this.tags.length
  }
}

function tagsIn(text: string) {
  const names = text.split(',').map((name) => name.trim())
  return [...new Set(names)].filter(Boolean)
}
