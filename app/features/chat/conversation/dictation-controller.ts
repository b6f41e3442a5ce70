import type { DbAppsCalendar } from '#app/data/calendar/db-apps-calendar.ts'
import { StorageMode, staysHere } from '#app/data/record/storage-mode.ts'
import { VoiceButtonController, VoiceInputMode, type SpeechToTextResult } from '#app/features/voice/index.ts'
import { snackbar } from '#app/kit/feedback/snackbar.ts'
import { WebSocketController } from '#app/link/socket/web-socket-controller.ts'

/** What is said here is for the assistant alone: without the server it is of no use, and no recording is kept. */
export class DictationController extends VoiceButtonController {
  /** Where one talks, which needn't be the calendar of the page. */
  talksIn?: DbAppsCalendar
  protected override readonly isPassing = true

  constructor() {
    super({ isEnableVoice: false })
    this.inputMode = VoiceInputMode.record
  }

  protected override get storageMode() {
    const mode = (this.talksIn ?? this.currentCalendar).getStorageModel()
    return staysHere(mode) ? StorageMode.smart : mode
  }

  override async start(...given: Parameters<VoiceButtonController['start']>) {
    const socket = WebSocketController.businessInstance
    if (socket.isConnected) return super.start(...given)
    snackbar('网络错误', '请检查网络连接')
    socket.requestReconnect()
  }

  protected override async keep(result?: SpeechToTextResult): Promise<SpeechToTextResult> {
    if (result?.text) return result
    const { error } = this.speechToTextController
    snackbar('语音识别错误', error ? `错误码: ${error}` : '没有听清楚，请再说一遍')
    return { text: '', url: '', end: false }
  }
}
