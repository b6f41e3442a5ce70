import { generateUniqueId2 } from '#app/base/ids.ts'
import { debugLog } from '#app/base/log.ts'
import { addUserId } from '#app/base/login.ts'
import { DbFileInfoSourceType } from '#app/data/file/file-kinds.ts'
import { VoiceRecordContext } from '#app/data/menstruation/voice-record-context.ts'
import { pickTessalyAssets } from '#app/features/photo-picker/index.ts'
import { keepRecording, VoiceButtonController, type SpeechToTextResult } from '#app/features/voice/index.ts'
import { BaseController } from '#app/kit/controller.ts'
import { closeAllDialogs, showProgressDialog } from '#app/kit/feedback/progress.ts'
import { snackbar } from '#app/kit/feedback/snackbar.ts'
import { painted } from '#app/kit/frames.ts'
import { AssetKinds, type PhotoAsset } from '#app/platform/photo-library.ts'
import { preferences } from '#app/platform/preferences.ts'
import { pickImage } from '#app/services/photos/take-photo.ts'
import { determinePosition } from '#app/services/records/locator-service.ts'
import { MenstruationServices } from '#app/services/records/menstruation-services.ts'
import { CacheAttribute } from '#app/store/cache-attribute.ts'
import { cacheNow } from '#app/store/db-cache.ts'
import { AddedPhotos } from './added-photos.ts'
import { UnsentRecording } from './unsent-recording.ts'

/** Turns what the user writes, adds and says into a record of the day that the page shows. */
export class BigEventPublishController extends BaseController {
  isSending = false
  readonly photos = new AddedPhotos()
  private unsent!: UnsentRecording

  /** The place is known before the first record is written. */
  override onInit() {
    this.keepDraft()
    this.unsent = new UnsentRecording(this.currentCalendar.uuid)
    void this.sendLeftRecording()
    if (cacheNow<boolean>(CacheAttribute.locationEnabled)) void determinePosition(60_000)
  }

  get voice() {
    return this.findController(VoiceButtonController)
  }

  get textController() {
    return this.voice.textController
  }

  async onSend() {
    const { textController, photos } = this
    const { text } = textController
    if (!text && !photos.all.length) return snackbar('提示', '请添加照片或输入文字内容')
    if (this.isSending) return
    this.isSending = true
    const isStored = await this.publish({ say: text })
    this.isSending = false
    if (!isStored) return
    // What was written in the meantime stays.
    textController.text = textController.text.replace(text, '')
    // Folding the keypad away moves the whole page: the card comes first.
    await painted()
    textController.blur()
  }

  /** The talk button was let go, and the server is asked what was said. */
  onSpoken(recording: File) {
    this.unsent.keep(recording)
  }

  /** What was typed stays. A recording that nobody could listen to yet goes without words. */
  async onSendRecord({ text, url, end }: SpeechToTextResult) {
    if (!text && end) snackbar('提示', '语音内容未能正确识别，请重试')
    else if (!(await this.publish({ say: text, audioPath: url }))) return
    await this.unsent.remove()
  }

  /** The calendar's themes are offered as soon as the sign is there. */
  onAddTag() {
    const { text, start, end } = this.textController.edit
    const cursor = start + 1
    this.textController.change({ text: `${text.slice(0, start)}#${text.slice(end)}`, start: cursor, end: cursor })
    this.textController.focus()
  }

  onAddCamera() {
    return this.withoutKeypad(async () => {
      const photo = await pickImage(this.currentCalendar, DbFileInfoSourceType.record)
      if (photo) await this.photos.add(photo)
    })
  }

  onAddGallery() {
    return this.withoutKeypad(async () => {
      const chosen = await pickTessalyAssets({ maxAssets: 4, kinds: AssetKinds.image })
      if (chosen?.length) await this.addAssets(chosen)
    })
  }

  /** The phone may end the app at any time: words that aren't a record yet are there again at the next start. */
  private keepDraft() {
    const key = addUserId(`publish_draft_${this.currentCalendar.uuid}`)
    this.textController.text = preferences.text(key) ?? ''
    this.addEver(() => this.textController.text, (text) => preferences.set(key, text))
  }

  private async sendLeftRecording() {
    const recording = await this.unsent.find()
    if (!recording) return
    const url = await keepRecording(recording, this.currentCalendar)
    await this.onSendRecord({ text: '', url, end: false })
  }

  /** Together with the photos. Answers whether the record is stored; if not, the service has told the user why. */
  private async publish(words: Partial<VoiceRecordContext>) {
    const { currentCalendar, selectedDay: date } = this
    const photos = this.photos.all
    const images = photos.map((photo) => photo.getNetworkUri())
    try {
      const recordContext = VoiceRecordContext.of({ ...words, images })
      await MenstruationServices.webSocketSendRecordContext(currentCalendar, { date, recordContext })
      this.photos.release(photos)
      return true
    } catch (error) {
      debugLog('Nothing was published', { error, tag: 'publish' })
      return false
    }
  }

  /** The keypad comes back afterwards, if it was there. */
  private async withoutKeypad(add: () => Promise<void>) {
    const { hasFocus } = this.textController
    this.textController.blur()
    try {
      await add()
    } catch (error) {
      debugLog('A photo was not added', { error, tag: 'publish' })
      snackbar('错误', (error as Error).message)
    }
    await painted()
    if (hasFocus) this.textController.focus()
  }

  private async addAssets(assets: readonly PhotoAsset[]) {
    const dialogId = String(generateUniqueId2())
    await showProgressDialog({ dialogId })
    try {
      await this.photos.addAssets(assets, this.currentCalendar)
    } finally {
      closeAllDialogs(dialogId)
    }
  }
}
