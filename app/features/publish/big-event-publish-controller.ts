import { toTagName } from '#app/base/hash-tags.ts'
import { debugLog } from '#app/base/log.ts'
import { writeJson } from '#app/base/json.ts'
import { parseTime, today, type Day, type WallTime } from '#app/base/time.ts'
import { EventOperationItem } from '#app/data/app-events/event-operation-item.ts'
import { OperationItem } from '#app/data/community/operation-item.ts'
import { DbFileInfoSourceType } from '#app/data/file/file-kinds.ts'
import { keepRecording } from '#app/data/file/keep-recording.ts'
import { VoiceRecordContext } from '#app/data/menstruation/voice-record-context.ts'
import { getAllThemes } from '#app/data/tag/notes-pages.ts'
import { DbTagType } from '#app/data/tag/tag-keys.ts'
import { pickTessalyAssets } from '#app/features/photo-picker/index.ts'
import { onShowSelectedTag } from '#app/features/tag-picker/index.ts'
import { VoiceInputMode, type SpeechToTextResult } from '#app/features/voice/index.ts'
import { BaseController } from '#app/kit/controller.ts'
import { atWork } from '#app/kit/feedback/progress.ts'
import { snackbar } from '#app/kit/feedback/snackbar.ts'
import { tryToAdd } from '#app/kit/feedback/try-call.ts'
import { AddedPhotos } from '#app/kit/fields/added-photos.ts'
import { keepDraft } from '#app/kit/fields/keep-draft.ts'
import { painted } from '#app/kit/frames.ts'
import { isSeen } from '#app/kit/navigation/in-front.ts'
import { AssetKinds, type PhotoAsset } from '#app/platform/photo-library.ts'
import { pickImage } from '#app/services/photos/take-photo.ts'
import { timeToWriteOn } from '#app/services/records/day-pages.ts'
import { determinePosition } from '#app/services/records/locator-service.ts'
import { MenstruationServices } from '#app/services/records/menstruation-services.ts'
import { userSettings } from '#app/services/settings/user-settings.ts'
import type { DbDraft } from '#app/store/db-drafts.ts'
import type { Bytes } from '#protocol/bytes.ts'
import { AIRegController } from './polish/ai-reg-controller.ts'
import type { PublishWordsController } from './publish-words-controller.ts'
import { UnsentRecording } from './unsent-recording.ts'

/** Turns what the user writes, adds and says into a record of the day that the page shows. */
export class BigEventPublishController extends BaseController {
  isSending = false
  readonly words: PublishWordsController
  readonly photos = new AddedPhotos()
  /** The growth task that the next record does. */
  task?: OperationItem
  /** When the user began to speak. What he says stands there, whatever page he turns to and whatever day begins meanwhile. */
  private timeOfTalk?: WallTime
  /** That of a talk that couldn't be stored: the phone was full. */
  private timeOfLeftTalk?: WallTime
  private unsent!: UnsentRecording
  private talkDraft!: DbDraft
  private taskDraft!: DbDraft

  constructor(words: PublishWordsController) {
    super()
    this.words = words
  }

  /** The place is known before the first record is written. */
  override onInit() {
    const { uuid } = this.currentCalendar
    this.eventListen(EventOperationItem, ({ item }) => isSeen(this) && this.takeUp(item))
    this.talkDraft = keepDraft(this, `publish talk ${uuid}`, () => this.timeOfTalk, (time) => (this.timeOfTalk = parseTime(time)))
    this.taskDraft = keepDraft(this, `publish task ${uuid}`, () => this.task && { day: today(), ...this.task }, (task) => this.resume(task))
    this.photos.keep(this, `publish photos ${uuid}`)
    this.unsent = new UnsentRecording(uuid)
    this.sendLeftTalk(this.timeOfTalk)
    if (userSettings.locationEnabled) void determinePosition(60_000)
  }

  override async onReady() {
    const awaited = await this.photos.findAwaited()
    if (awaited.length) await this.addAssets(awaited)
  }

  get textController() {
    return this.words.textController
  }

  get polish() {
    return this.findController(AIRegController, AIRegController, () => new AIRegController(this.textController))
  }

  async onSend() {
    const { textController, photos } = this
    const { text } = textController
    if (!text && !photos.all.length) return snackbar('提示', '请添加照片或输入文字内容')
    if (this.isSending) return
    this.isSending = true
    const isStored = await this.publish({ say: text }, this.words.draft)
    this.isSending = false
    if (!isStored) return
    this.polish.hide()
    // What was written in the meantime stays.
    textController.text = textController.text.replace(text, '')
    // Folding the keypad away moves the whole page: the card comes first.
    await painted()
    textController.blur()
  }

  /** The talk button is pressed. */
  onStartRecord() {
    if (this.timeOfLeftTalk) this.sendLeftTalk(this.timeOfLeftTalk)
    this.timeOfTalk = timeToWriteOn(this.selectedDay)
  }

  onHeard(pieces: readonly Bytes[]) {
    return this.unsent.keep(pieces)
  }

  onDropRecord() {
    this.timeOfTalk = undefined
    return this.unsent.remove()
  }

  /** What was typed stays. A recording that nobody could listen to yet goes without words. */
  async onSendRecord({ text, url, end }: SpeechToTextResult) {
    if (!text && end) snackbar('提示', '语音内容未能正确识别，请重试')
    else if (!(await this.publish({ say: text, audioPath: url }, this.talkDraft, this.timeOfTalk))) return this.onFailRecord()
    this.timeOfTalk = undefined
    await this.unsent.remove()
  }

  /** It lies here until the next press of the talk button, or the next start. */
  onFailRecord() {
    this.timeOfLeftTalk = this.timeOfTalk
  }

  /** The calendar's themes are offered; what is picked stands behind the text. */
  onAddTag() {
    return this.withoutKeypad(async () => {
      const offered = await getAllThemes(this.currentCalendar)
      const chosen = await onShowSelectedTag(this, { tagType: DbTagType.voiceRecord, title: '选择标签', offered, isSave: true })
      const tags = chosen.map(({ name }) => `#${toTagName(name)} `).join('')
      if (tags) this.textController.text = `${this.textController.text} ${tags}`.trimStart()
    })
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

  /** The list of tasks has just closed. */
  private async takeUp(task: OperationItem) {
    const { textController, words } = this
    this.task = task
    words.inputMode = VoiceInputMode.keyboard
    const tags = task.tags.map((tag) => ` #${tag} `)
    textController.text += tags.filter((tag) => !textController.text.includes(tag)).join('')
    await painted()
    textController.focus()
  }

  /** Tomorrow's tasks are others. */
  private resume({ day, ...task }: Partial<OperationItem> & { day: Day }) {
    if (day === today()) this.task = Object.assign(new OperationItem(), task)
  }

  /** Without a time it is a record already: the app ended before the recording was removed. */
  private sendLeftTalk(time?: WallTime) {
    void this.unsent.sendLeft(async (recording) => !time || this.publishLeft(recording, time))
  }

  private async publishLeft(recording: File, time: WallTime) {
    await this.photos.back
    const audioPath = await keepRecording(recording, this.currentCalendar)
    const isStored = await this.publish({ say: '', audioPath }, this.talkDraft, time)
    this.timeOfLeftTalk = isStored ? undefined : time
    // The user may speak again already.
    if (this.timeOfTalk !== time) await this.talkDraft.keep(writeJson(this.timeOfTalk))
    else if (isStored) this.timeOfTalk = undefined
    return isStored
  }

  /** Together with the photos. Answers whether the record is stored; if not, the service has told the user why. */
  private async publish(words: Partial<VoiceRecordContext>, draft: DbDraft, date = timeToWriteOn(this.selectedDay)) {
    const { task: operation, photos: { all: photos } } = this
    const images = photos.map((photo) => photo.getNetworkUri())
    const drafts = [draft, this.photos.draft, this.taskDraft]
    try {
      const recordContext = VoiceRecordContext.of({ ...words, images })
      await MenstruationServices.webSocketSendRecordContext(this.currentCalendar, { date, recordContext, drafts, operation })
      this.photos.release(photos)
      if (this.task === operation) this.task = undefined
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
    await tryToAdd(add)
    await painted()
    if (hasFocus) this.textController.focus()
  }

  private addAssets(assets: readonly PhotoAsset[]) {
    return atWork(() => this.photos.addAssets(assets, this.currentCalendar))
  }
}
