import { shallowReactive } from 'vue'
import { clock } from '#app/base/clock.ts'
import type { Recording } from '#app/platform/microphone.ts'
import { join, type Bytes } from '#protocol/bytes.ts'
import { bytesASecond, waveHeader } from '#protocol/wave.ts'
import { convertToSamples } from './wave-levels.ts'

const durationStep = 500
const longestStop = 2000

/** All that the microphone has heard since the talk button was pressed. */
export class Spoken {
  readonly chunks: Bytes[] = []
  /** In milliseconds, by half seconds. */
  duration = 0
  /** How loud it is just now, from 0 to 1. */
  waveSamples: readonly number[] = []
  private length = 0
  private recording?: Recording

  constructor() {
    return shallowReactive(this)
  }

  async start(hear: () => void) {
    const { startRecording } = await import('#app/platform/microphone.ts')
    this.recording = await startRecording((chunk) => {
      this.add(chunk)
      hear()
    })
  }

  /** Frees the microphone. */
  async stop() {
    await Promise.race([this.recording?.stop(), clock.sleep(longestStop)])
  }

  /** As players know it. */
  toFile() {
    return new File([waveHeader(this.length), join(this.chunks)], 'voice.wav', { type: 'audio/wav' })
  }

  private add(chunk: Bytes) {
    this.length += chunk.length
    const duration = (this.length / bytesASecond) * 1000
    this.duration = duration - (duration % durationStep)
    if (this.chunks.push(chunk) % 2) this.waveSamples = convertToSamples(chunk)
  }
}
