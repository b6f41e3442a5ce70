/*
 * Sends the text to the assistant and remembers it as it was asked about. The user may type on
 * meanwhile, so taking the suggestion compares the remembered text with the present one and
 * carries the difference over.
 */
import { snackbar } from '#app/kit/feedback/snackbar.ts'
import type { QnRichTextEditingController } from '#app/kit/fields/rich-text-editing-controller.ts'
import { ReworkController } from '#app/kit/rework-controller.ts'
import type { ResponseDiaryCompletions } from '#app/services/chat/messages/diary-completions.ts'
import { carryOver } from './carry-over.ts'

const leastLength = 5

/** Has the assistant reword what is being written. The text itself stays until the suggestion is taken. */
export class AIRegController extends ReworkController {
  isVisible = false
  /** What stands in `replyText` can take the place of the text. */
  isSuggestion = false
  private askedText = ''
  private readonly textController: QnRichTextEditingController

  constructor(textController: QnRichTextEditingController) {
    super()
    this.textController = textController
  }

  onRequest() {
    const { text } = this.textController
    if (this.isRequesting) return
    if (text.length < leastLength) return snackbar('提示', '请输入至少5个字符, 才能帮助你优化内容。')
    // If nothing could be asked, nothing becomes visible and the earlier asked text stands.
    if (this.ask({ type: 'voice_record', text })) Object.assign(this, { isVisible: true, askedText: text })
  }

  onSelectText() {
    this.textController.text = carryOver(this.askedText, this.textController.text, this.replyText)
    this.hide()
  }

  hide() {
    this.reset()
    this.isVisible = false
  }

  protected override read(answer: ResponseDiaryCompletions) {
    const doc = answer.toOptimizeDoc()
    // A document without a suggestion leaves what has come so far; any other answer is shown as it
    // is.
    this.replyText = doc ? doc.optimizeText || this.replyText : answer.text
    this.isSuggestion = Boolean(doc?.optimizeText)
  }

  protected override reset() {
    super.reset()
    // Words of a new answer that is still coming can't be taken as a suggestion.
    this.isSuggestion = false
  }
}
