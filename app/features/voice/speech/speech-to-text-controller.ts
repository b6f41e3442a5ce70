import { shallowReactive } from 'vue'
import type { Disposable } from '#app/base/lifetime.ts'
import type { StorageMode } from '#app/data/record/storage-mode.ts'
import { OnlineSpeechService } from './online-speech-service.ts'

/** Turns speech into text, one recording at a time. */
export class SpeechToTextController implements Disposable {
  /** How many bars a waveform of it has. */
  readonly waveBarCount: number
  /** The longest recording, in milliseconds. */
  readonly totalDuration = 300_000
  private service = new OnlineSpeechService()

  constructor(waveBarCount: number) {
    this.waveBarCount = waveBarCount
    return shallowReactive(this)
  }

  /** How loud it is just now, from 0 to 1. */
  get waveSamples() {
    return this.service.spoken.waveSamples
  }

  /** In milliseconds, by half seconds. */
  get duration() {
    return this.service.spoken.duration
  }

  /** What has been understood so far; grows while the user speaks. */
  get result() {
    return this.service.result
  }

  /** Why the server doesn't take what is said. */
  get error() {
    return this.service.error
  }

  /** Answers whether the user is heard. The mode says whether the server may listen, and keep the recording unless it is passing. */
  startRecord(mode: StorageMode, isPassing: boolean) {
    this.service = new OnlineSpeechService(mode, isPassing)
    return this.service.start()
  }

  /** Answers with what the server has understood; with nothing when it can't be asked or isn't to be. */
  stopRecord(isCancel: boolean) {
    return this.service.stop(isCancel)
  }

  /** What was recorded last, as it came. */
  get pieces() {
    return this.service.spoken.chunks
  }

  /** The same as a file. */
  toFile() {
    return this.service.spoken.toFile()
  }

  dispose() {
    this.service.leave()
  }
}
