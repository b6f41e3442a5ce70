import { toEnum } from '#app/base/enums.ts'
import type { StorageMode } from '#app/data/record/storage-mode.ts'
import { BaseController } from '#app/kit/controller.ts'
import { snackbar } from '#app/kit/feedback/snackbar.ts'
import { tryToAdd } from '#app/kit/feedback/try-call.ts'
import { QnRichTextEditingController } from '#app/kit/fields/rich-text-editing-controller.ts'
import { haptics } from '#app/platform/haptics.ts'
import { permissions } from '#app/platform/permissions.ts'
import { userSettings } from '#app/services/settings/user-settings.ts'
import { cacheNow, cacheSet } from '#app/store/db-cache.ts'
import type { SpeechToTextResult } from './speech/result.ts'
import { SpeechToTextController } from './speech/speech-to-text-controller.ts'
import { VoiceInputMode } from './voice-input-mode.ts'
import type { VoiceListenerCallback } from './voice-listener-callback.ts'

const modeKey = 'lastInputMode'
const leastSeconds = 2

/** Where the user types, or holds a button and speaks. */
export class VoiceButtonController extends BaseController {
  /** Without it the bar opens for typing, and leaves the remembered way of input as it is. */
  readonly isEnableVoice: boolean
  readonly textController = this.own(new QnRichTextEditingController())
  readonly speechToTextController = this.own(new SpeechToTextController(15))
  inputMode: VoiceInputMode
  /** The talk button is held. */
  isRecording = false
  /** The finger is where letting go throws the recording away. */
  isCancel = false
  /** What was said is being understood. */
  isRecognizing = false
  private hasRecordPermission = false
  private callback: VoiceListenerCallback = {}

  constructor({ isEnableVoice = true } = {}) {
    super()
    this.isEnableVoice = isEnableVoice
    this.inputMode = isEnableVoice ? rememberedMode() : VoiceInputMode.keyboard
  }

  override async onInit() {
    this.addEver(() => this.isCancel, haptics.light)
    this.addEver(() => this.recordProgress, (progress) => progress === 1 && this.stop())
    this.addEver(() => this.speechToTextController.duration, () => this.isRecording && this.tellHeard())
    if (this.isEnableVoice) this.addEver(() => this.inputMode, (mode) => cacheSet(modeKey, mode))
    this.addEver(() => userSettings.isAllowAppUseMicrophone, () => this.lookForPermission())
    await this.lookForPermission()
  }

  /** Nothing is kept of what is said, but its words. */
  protected readonly isPassing: boolean = false

  protected get storageMode(): StorageMode {
    return this.currentCalendar.getStorageModel()
  }

  get isKeyboardMode() {
    return this.inputMode === VoiceInputMode.keyboard
  }

  get isAudioMode() {
    return !this.isKeyboardMode
  }

  get hasText() {
    return this.textController.text.trim() !== ''
  }

  get recordSeconds() {
    return Math.trunc(this.speechToTextController.duration / 1000)
  }

  /** Of the longest recording, from 0 to 1. */
  get recordProgress() {
    return Math.min(this.speechToTextController.duration / this.speechToTextController.totalDuration, 1)
  }

  get waveSamples() {
    return this.speechToTextController.waveSamples
  }

  clearText(isUnfocused: boolean) {
    this.textController.text = ''
    if (isUnfocused) this.textController.blur()
  }

  async onSwitchToRecordMode() {
    if (await this.onCheckRecordPermission()) this.inputMode = VoiceInputMode.record
  }

  /** Asks the user, unless he has already agreed. */
  async onCheckRecordPermission() {
    const { askForMicrophone } = await import('#app/features/agreements/index.ts')
    return (this.hasRecordPermission = await askForMicrophone())
  }

  /** The talk button is pressed. */
  async start(callback: VoiceListenerCallback = {}) {
    if (this.isRecording || this.isRecognizing) return
    if (!this.hasRecordPermission) return void (await this.onCheckRecordPermission())
    Object.assign(this, { isRecording: true, isCancel: false, callback })
    haptics.light()
    callback.onStartRecord?.()
    if (await this.speechToTextController.startRecord(this.storageMode, this.isPassing)) return
    this.release()
    await this.lookForPermission()
    if (this.hasRecordPermission) snackbar('提示', '麦克风无法使用，请稍后再试')
    else await this.onCheckRecordPermission()
  }

  /** The talk button is let go. */
  async stop({ isDropped = this.isCancel } = {}) {
    if (!this.isRecording) return
    haptics.light()
    this.release()
    const isTooShort = this.recordSeconds < leastSeconds
    if (isTooShort && !isDropped) snackbar('提示', '录音时间需要超过3秒哦')
    if (!isTooShort && !isDropped) return this.recognize()
    // At once: the next recording may begin before this one has stopped.
    await Promise.all([this.callback.onDropRecord?.(), this.speechToTextController.stopRecord(true)])
  }

  private tellHeard() {
    return this.callback.onHeard?.(this.speechToTextController.pieces)
  }

  private async lookForPermission() {
    this.hasRecordPermission = userSettings.isAllowAppUseMicrophone && (await permissions.status('microphone')) === 'granted'
  }

  private release() {
    if (!this.isRecording) return
    this.isRecording = false
    this.callback.onStopRecord?.()
  }

  private async recognize() {
    this.isRecognizing = true
    const isKept = await tryToAdd(async () => {
      void this.tellHeard()
      const result = await this.speechToTextController.stopRecord(false)
      if (!this.isClosed || this.isPassing) await this.callback.onSendRecord?.(result?.url ? result : await this.keep(result))
    })
    if (!isKept) await this.callback.onFailRecord?.()
    this.isRecognizing = false
  }

  /** The server doesn't have it, as it couldn't or wasn't to: the recording stays here, with what was understood so far. */
  protected async keep(result?: SpeechToTextResult): Promise<SpeechToTextResult> {
    if (result && !result.text) return result
    const { keepRecording } = await import('#app/data/file/keep-recording.ts')
    const url = await keepRecording(this.speechToTextController.toFile(), this.currentCalendar)
    return { text: this.speechToTextController.result?.text ?? '', url, end: result !== undefined }
  }
}

const rememberedMode = () => toEnum(cacheNow(modeKey), VoiceInputMode) ?? VoiceInputMode.record
