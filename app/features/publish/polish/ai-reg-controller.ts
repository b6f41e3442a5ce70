import type { Cancel } from '#app/base/lifetime.ts'
import { isReadable } from '#app/data/record/storage-mode.ts'
import { BaseController } from '#app/kit/controller.ts'
import { snackbar } from '#app/kit/feedback/snackbar.ts'
import type { QnRichTextEditingController } from '#app/kit/fields/rich-text-editing-controller.ts'
import { WebSocketErrorResponse } from '#app/link/socket/messages/web-socket-error-response.ts'
import { WebSocketController } from '#app/link/socket/web-socket-controller.ts'
import { RequestDiaryCompletions, ResponseDiaryCompletions } from '#app/services/chat/messages/diary-completions.ts'
import { addedSince } from './added-since.ts'

const leastLength = 5
const noLink = '网络连接失败，请稍后再试'

/** Has the assistant reword what is being written. The text itself stays until the suggestion is taken. */
export class AIRegController extends BaseController {
  isVisible = false
  isRequesting = false
  replyText = ''
  /** What stands in `replyText` can take the place of the text. */
  isSuggestion = false
  errorText = ''
  private askedText = ''
  private cancelHearing: Cancel = () => {}
  private readonly textController: QnRichTextEditingController
  private readonly webSocket = WebSocketController.businessInstance

  constructor(textController: QnRichTextEditingController) {
    super()
    this.textController = textController
  }

  override onInit() {
    this.own(() => this.cancelHearing())
    // What was begun isn't told to the end on another link.
    this.addEver(() => this.webSocket.isConnected, (isConnected) => isConnected || this.fail(noLink))
  }

  onRequest() {
    const { text } = this.textController
    if (this.isRequesting) return
    if (text.length < leastLength) return snackbar('提示', '请输入至少5个字符, 才能帮助你优化内容。')
    if (!isReadable(this.currentCalendar.getStorageModel())) return snackbar('提示', '本地存储模式下，内容不会离开手机，叶叶无法帮你优化')
    this.reset()
    Object.assign(this, { isVisible: true, isRequesting: true, askedText: text })
    const { token } = this.webSocket.send(new RequestDiaryCompletions({ type: 'voice_record', text }), { prev: this })
    this.cancelHearing = this.webSocket.addListenerToken(token, ({ payload }) => this.hear(payload))
  }

  /** What was written since then stays behind it. */
  onSelectText() {
    this.textController.text = this.replyText + addedSince(this.askedText, this.textController.text)
    this.hide()
  }

  hide() {
    this.reset()
    this.isVisible = false
  }

  private hear(payload: object) {
    if (payload instanceof WebSocketErrorResponse) return this.fail(payload.isRefusal ? payload.error : noLink)
    if (!(payload instanceof ResponseDiaryCompletions)) return
    if (payload.isEnd) this.end(payload)
    else this.replyText += payload.text
  }

  private end(answer: ResponseDiaryCompletions) {
    const doc = answer.toOptimizeDoc()
    this.replyText = doc ? doc.optimizeText || this.replyText : answer.text
    this.isSuggestion = Boolean(doc?.optimizeText)
    this.stop()
  }

  private fail(errorText: string) {
    if (!this.isRequesting) return
    this.reset()
    this.errorText = errorText
  }

  private reset() {
    this.stop()
    Object.assign(this, { replyText: '', isSuggestion: false, errorText: '' })
  }

  private stop() {
    this.cancelHearing()
    this.isRequesting = false
  }
}
