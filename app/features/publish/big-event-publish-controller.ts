import { debugLog } from '#app/base/log.ts'
import type { DbFileInfo } from '#app/data/file/db-file-info.ts'
import { VoiceRecordContext } from '#app/data/menstruation/voice-record-context.ts'
import { BaseController } from '#app/kit/controller.ts'
import { snackbar } from '#app/kit/feedback/snackbar.ts'
import { QnRichTextEditingController } from '#app/kit/fields/rich-text-editing-controller.ts'
import { MenstruationServices } from '#app/services/records/menstruation-services.ts'
import { draftOf } from './draft.ts'

/** Turns what the user writes, adds and says into a record of the day that the page shows. */
export class BigEventPublishController extends BaseController {
  isSending = false
  readonly textController = this.own(new QnRichTextEditingController())

  override onInit() {
    this.textController.text = this.draft.text
    this.addEver(() => this.textController.text, (text) => (this.draft.text = text))
  }

  get photos(): readonly DbFileInfo[] {
    return this.draft.photos
  }

  async onSend() {
    const { text } = this.textController
    const photos = [...this.photos]
    if (this.isSending) return
    if (!text && !photos.length) return snackbar('提示', '请添加照片或输入文字内容')
    this.isSending = true
    try {
      await this.publish(VoiceRecordContext.of({ say: text, images: photos.map((photo) => photo.getNetworkUri()) }))
      this.forget(text, photos)
    } catch (error) {
      debugLog('Nothing was published', { error, tag: 'publish' })
    } finally {
      this.isSending = false
    }
  }

  private get draft() {
    return draftOf(this.currentCalendar)
  }

  private publish(recordContext: VoiceRecordContext) {
    return MenstruationServices.webSocketSendRecordContext(this.currentCalendar, { date: this.selectedDay, recordContext })
  }

  /** What was written or added in the meantime stays. */
  private forget(text: string, photos: DbFileInfo[]) {
    this.textController.text = this.textController.text.replace(text, '')
    const left = this.photos.filter((photo) => !photos.includes(photo))
    this.draft.photos.splice(0, Infinity, ...left)
    this.textController.blur()
  }
}
