import type { Cancel } from '#app/base/lifetime.ts'
import { isReadable } from '#app/data/record/storage-mode.ts'
import { WebSocketErrorResponse } from '#app/link/socket/messages/web-socket-error-response.ts'
import { WebSocketController } from '#app/link/socket/web-socket-controller.ts'
import { RequestDiaryCompletions, ResponseDiaryCompletions, type Wish } from '#app/services/chat/messages/diary-completions.ts'
import { BaseController } from './controller.ts'
import { snackbar } from './feedback/snackbar.ts'

const noLink = '网络连接失败，请稍后再试'

/** Has the assistant rework a text, and hears it do so: piece by piece first, then the whole. */
export abstract class ReworkController extends BaseController {
  isRequesting = false
  replyText = ''
  errorText = ''
  private cancelHearing: Cancel = () => {}
  private readonly webSocket = WebSocketController.businessInstance

  override onInit() {
    this.own(() => this.cancelHearing())
    // What was begun isn't told to the end on another link.
    this.addEver(() => this.webSocket.isConnected, (isConnected) => isConnected || this.fail(noLink))
  }

  /** Of what the text belongs to. */
  protected get storageMode() {
    return this.currentCalendar.getStorageModel()
  }

  /** Says what can be taken from the whole answer. */
  protected abstract read(answer: ResponseDiaryCompletions): void

  /** Answers whether it is on its way; what may not leave the phone isn't sent, and the user hears why. */
  protected ask(wish: Wish) {
    if (!isReadable(this.storageMode)) {
      snackbar('提示', '本地存储模式下，内容不会离开手机，叶叶无法帮你优化')
      return false
    }
    this.reset()
    this.isRequesting = true
    if (this.webSocket.isConnected) {
      const { token } = this.webSocket.send(new RequestDiaryCompletions(wish, this.storageMode), { prev: this })
      this.cancelHearing = this.webSocket.addListenerToken(token, ({ payload }) => this.hear(payload))
    } else this.fail(noLink)
    return true
  }

  protected reset() {
    this.stop()
    Object.assign(this, { replyText: '', errorText: '' })
  }

  private hear(payload: object) {
    if (payload instanceof WebSocketErrorResponse) return this.fail(payload.isRefusal ? payload.error : noLink)
    if (!(payload instanceof ResponseDiaryCompletions)) return
    if (!payload.isEnd) return void (this.replyText += payload.text)
    this.stop()
    this.read(payload)
  }

  private fail(errorText: string) {
    if (!this.isRequesting) return
    this.reset()
    this.errorText = errorText
  }

  private stop() {
    this.cancelHearing()
    this.isRequesting = false
  }
}
