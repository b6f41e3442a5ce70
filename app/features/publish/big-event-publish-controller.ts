import { generateUniqueId2 } from '#app/base/ids.ts'
import { debugLog } from '#app/base/log.ts'
import type { DbFileInfo } from '#app/data/file/db-file-info.ts'
import { DbFileInfoSourceType } from '#app/data/file/file-kinds.ts'
import { deleteFile } from '#app/data/file/local-copy.ts'
import { VoiceRecordContext } from '#app/data/menstruation/voice-record-context.ts'
import { pickTessalyAssets } from '#app/features/photo-picker/index.ts'
import { VoiceButtonController, type SpeechToTextResult } from '#app/features/voice/index.ts'
import { BaseController } from '#app/kit/controller.ts'
import { closeAllDialogs, showProgressDialog } from '#app/kit/feedback/progress.ts'
import { snackbar } from '#app/kit/feedback/snackbar.ts'
import { painted } from '#app/kit/frames.ts'
import { uploadNow } from '#app/link/files/upload-now.ts'
import { AssetKinds, type PhotoAsset } from '#app/platform/photo-library.ts'
import { fileOfAsset } from '#app/services/photos/file-of-asset.ts'
import { pickImage } from '#app/services/photos/take-photo.ts'
import { MenstruationServices } from '#app/services/records/menstruation-services.ts'
import { draftOf } from './draft.ts'

const { record } = DbFileInfoSourceType

/** Turns what the user writes, adds and says into a record of the day that the page shows. */
export class BigEventPublishController extends BaseController {
  isSending = false

  override onInit() {
    this.textController.text = this.draft.text
    this.addEver(() => this.textController.text, (text) => (this.draft.text = text))
  }

  get voice() {
    return this.findController(VoiceButtonController)
  }

  get textController() {
    return this.voice.textController
  }

  get photos() {
    return this.draft.photos
  }

  async onSend() {
    const { textController, photos } = this
    const { text } = textController
    if (!text && !photos.length) return snackbar('提示', '请添加照片或输入文字内容')
    if (!(await this.publish({ say: text }))) return
    textController.text = textController.text.replace(text, '')
    textController.blur()
  }

  /** What was typed stays. A recording that nobody could listen to yet goes without words. */
  async onSendRecord({ text, url, end }: SpeechToTextResult) {
    if (!text && end) return snackbar('提示', '语音内容未能正确识别，请重试')
    await this.publish({ say: text, audioPath: url })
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
      const photo = await pickImage(this.currentCalendar, record)
      if (photo) await this.add(photo)
    })
  }

  onAddGallery() {
    return this.withoutKeypad(async () => {
      const chosen = (await pickTessalyAssets({ maxAssets: 4, kinds: AssetKinds.image })) ?? []
      const added = new Set(this.photos.map(({ photoId }) => photoId))
      const further = chosen.filter(({ id }) => !added.has(id))
      if (further.length) await this.addAssets(further)
    })
  }

  async onDeleteUploadFile(photo: DbFileInfo) {
    if (this.draft.remove(photo)) await deleteFile(photo)
  }

  private get draft() {
    return draftOf(this.currentCalendar)
  }

  /** Together with the photos, which then belong to the record. Answers whether it is stored. */
  private async publish(words: Partial<VoiceRecordContext>) {
    if (this.isSending) return false
    this.isSending = true
    const { photos, currentCalendar, selectedDay: date } = this
    const images = photos.map((photo) => photo.getNetworkUri())
    try {
      const recordContext = VoiceRecordContext.of({ ...words, images })
      await MenstruationServices.webSocketSendRecordContext(currentCalendar, { date, recordContext })
      for (const photo of photos) this.draft.remove(photo)
      return true
    } catch (error) {
      // The service has told the user; everything is still there.
      debugLog('Nothing was published', { error, tag: 'publish' })
      return false
    } finally {
      this.isSending = false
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
      for (const asset of assets) await this.add(await fileOfAsset(asset, this.currentCalendar, record))
    } finally {
      closeAllDialogs(dialogId)
    }
  }

  /** The file begins its way to the server at once, before the record is written. */
  private async add(photo: DbFileInfo) {
    const isMade = !photo.localId
    if (!photo.isSync) await prepare(photo)
    this.draft.add(photo, { isMade })
    void send(photo)
  }
}

async function prepare(photo: DbFileInfo) {
  photo.isPermanentSync = true
  photo.openAIAnalysis()
  await photo.save()
}

async function send(photo: DbFileInfo) {
  const isSent = photo.isSync || (await uploadNow(photo))
  photo.progress = isSent ? 1 : undefined
}
