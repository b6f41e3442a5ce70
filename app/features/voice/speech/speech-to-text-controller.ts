import { shallowReactive } from 'vue'
import type { Disposable } from '#app/base/lifetime.ts'
import { debugLog } from '#app/base/log.ts'
import { permissions } from '#app/platform/permissions.ts'
import type { Bytes } from '#protocol/bytes.ts'
import { OnlineSpeechService } from './online-speech-service.ts'
import type { SpeechToTextResult } from './result.ts'
import { Spoken } from './spoken.ts'
import { convertToSamples } from './wave-levels.ts'

const durationStep = 500

/** Turns speech into text, one recording at a time. */
export class SpeechToTextController implements Disposable {
  /** How many bars a waveform of it has. */
  readonly waveBarCount: number
  /** The longest recording, in milliseconds. */
  readonly totalDuration = 300_000
  /** How loud it is just now, from 0 to 1. */
  waveSamples: readonly number[] = []
  /** In milliseconds, by half seconds. */
  duration = 0
  /** Grows while the user speaks. */
  result?: SpeechToTextResult
  private spoken = new Spoken()
  private service?: OnlineSpeechService
  private started?: Promise<boolean>

  constructor(waveBarCount: number) {
    this.waveBarCount = waveBarCount
    return shallowReactive(this)
  }

  /** Answers whether the user is heard. */
  async startRecord() {
    if (this.started) return false
    Object.assign(this, { waveSamples: [], duration: 0, result: undefined, spoken: new Spoken() })
    return (this.started = this.start())
  }

  /** Answers with what the server has understood; with nothing when it can't be asked or isn't to be. */
  async stopRecord(isCancel: boolean) {
    if (!(await this.started)) return undefined
    await this.spoken.stop()
    if (isCancel) this.service?.discard()
    const result = isCancel ? undefined : await this.service?.end()
    this.cleanup()
    return result
  }

  /** What was recorded last. */
  toFile() {
    return this.spoken.toFile()
  }

  async checkRecordPermission() {
    for (const name of ['microphone', 'speech'] as const) {
      if ((await permissions.request(name)) !== 'granted') return false
    }
    return true
  }

  dispose() {
    this.service?.dispose()
    void this.stopRecord(true)
  }

  private async start() {
    try {
      await this.spoken.start((chunk) => this.follow(chunk))
      this.service = new OnlineSpeechService(this.spoken, (result) => (this.result = result))
      return true
    } catch (error) {
      debugLog('The microphone does not open', { error, tag: 'voice' })
      this.cleanup()
      return false
    }
  }

  private follow(chunk: Bytes) {
    const { chunks, duration } = this.spoken
    this.duration = duration - (duration % durationStep)
    if (chunks.length % 2) this.waveSamples = convertToSamples(chunk)
    void this.service?.send()
  }

  private cleanup() {
    this.service?.dispose()
    this.service = undefined
    this.started = undefined
    this.waveSamples = []
  }
}
