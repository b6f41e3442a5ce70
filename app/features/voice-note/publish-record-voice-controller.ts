import { clock } from '#app/base/clock.ts'
import { debugLog } from '#app/base/log.ts'
import { reasonOf } from '#app/base/storage-error.ts'
import type { DbFileInfo } from '#app/data/file/db-file-info.ts'
import { askForMicrophone } from '#app/features/agreements/index.ts'
import { BaseController } from '#app/kit/controller.ts'
import { snackbar } from '#app/kit/feedback/snackbar.ts'
import { confirmDiscard, tryToStore } from '#app/kit/save-change.ts'
import { SoundRecorder } from '#app/platform/sound-recorder.ts'
import { KeptRecording } from './kept-recording.ts'

export interface PublishRecordVoiceResult {
  fileInfo: DbFileInfo
}

/** What else is true of the file when it isn't for a record of its own. */
export type RecordedFile = Partial<Pick<DbFileInfo, 'sourceType' | 'storageMode'>>

/** Records one voice note, which lies on the phone while it grows. */
export class PublishRecordVoiceController extends BaseController<RecordedFile, PublishRecordVoiceResult> {
  /** How much is recorded, in milliseconds. */
  elapsed = 0
  /** How loud it is just now, from 0 to 1. */
  level = 0
  /** Nothing before the start. */
  recorderState?: RecordingState
  /** Moments of the recording, in milliseconds. */
  marks: readonly number[] = []
  /** The microphone is being opened, or the recording ended. */
  isBusy = false
  private recorder?: SoundRecorder
  private kept?: KeptRecording
  private isStopping = false

  /** What nobody has thrown away becomes a record at the next start. */
  override onClose() {
    void this.stopRecorder()
  }

  get isStarted() {
    return this.kept !== undefined
  }

  get isPaused() {
    return this.recorderState === 'paused'
  }

  onRecord() {
    return this.once(async () => {
      if (this.recorder || !(await askForMicrophone())) return
      try {
        await this.begin()
      } catch (error) {
        debugLog('The microphone can not be opened', { error, tag: 'voice-note' })
        snackbar('提示', '麦克风无法使用，请稍后再试')
      }
    })
  }

  onPauseAndResume() {
    if (this.isPaused) return this.recorder?.resume()
    this.recorder?.pause()
    this.recorder?.flush()
  }

  addMark() {
    if (!this.marks.includes(this.elapsed)) this.marks = [...this.marks, this.elapsed]
  }

  removeMark(mark: number) {
    this.marks = this.marks.filter((other) => other !== mark)
  }

  /** Closes the page with the recording. When that can't be stored, the page stays and it can be tried again. */
  onFinish() {
    return this.finish((fileInfo) => this.popAndBack(fileInfo && { fileInfo }))
  }

  /**
   * Ends the recording and hands on its stored file, unless nothing was recorded. Until that is taken it is kept as one
   * that the app's end cut off: nothing else shows it yet.
   */
  finish(take: (fileInfo?: DbFileInfo) => unknown) {
    return this.once(async () => {
      if (!(await this.stopRecorder())) snackbar('提示', '录音发生了错误，已录下的内容都还在')
      await tryToStore(async () => {
        await this.keep([])
        const fileInfo = await this.kept!.toFileInfo()
        await fileInfo?.save()
        await take(fileInfo)
        await this.kept!.draft.keep('')
      })
    })
  }

  /** An hour would be gone with one tap. */
  async mayClose() {
    if (!this.kept) return true
    if (this.isBusy) return false
    if (!(await confirmDiscard('放弃录音', '确定不保留这段录音吗？'))) return false
    await this.stopRecorder()
    return tryToStore(() => this.kept!.remove())
  }

  private async begin() {
    const recorder = await SoundRecorder.start({
      onPiece: (piece) => this.onPiece(piece),
      onState: (state) => this.onState(state),
    })
    this.recorder = recorder
    if (this.isClosed) return this.stopRecorder()
    const { argv, currentCalendar } = this
    const kept = KeptRecording.begin(currentCalendar, { fileExt: recorder.fileExt, storageMode: argv.storageMode })
    Object.assign(kept.info, argv)
    const { promise: closed, resolve } = Promise.withResolvers<void>()
    this.own(() => resolve())
    void kept.alone(() => closed)
    this.kept = kept
    this.own(clock.every(100, () => Object.assign(this, { elapsed: recorder.length, level: recorder.level })))
  }

  private onState(state: RecordingState) {
    this.recorderState = state
    if (state === 'inactive' && !this.isStopping) snackbar('提示', '麦克风已断开，已录下的内容都还在')
  }

  private async onPiece(piece: Blob) {
    try {
      await this.keep([piece])
    } catch (error) {
      debugLog('A piece is not written yet', { error, tag: 'voice-note' })
      this.recorder?.pause()
      snackbar('提示', reasonOf(error, '录音暂时无法保存，已经暂停'))
    }
  }

  private async keep(pieces: readonly Blob[]) {
    await this.kept?.append(pieces, this.recorder!.length)
  }

  /** Answers whether it went well. */
  private async stopRecorder() {
    this.isStopping = true
    try {
      await this.recorder?.stop()
      return true
    } catch (error) {
      debugLog('The recorder did not stop', { error, tag: 'voice-note' })
      return false
    }
  }

  private async once(act: () => Promise<unknown>) {
    if (this.isBusy) return
    this.isBusy = true
    await act().finally(() => (this.isBusy = false))
  }
}
