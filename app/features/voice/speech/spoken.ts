import { clock } from '#app/base/clock.ts'
import { startRecording, type Recording } from '#app/platform/recorder.ts'
import { join, type Bytes } from '#protocol/bytes.ts'

const samplesASecond = 16_000
const bytesASecond = 2 * samplesASecond
const longestStop = 2000

/** All that the microphone has heard since the talk button was pressed. */
export class Spoken {
  readonly chunks: Bytes[] = []
  private length = 0
  private recording?: Recording
  private stopped?: Promise<unknown>

  /** In milliseconds. */
  get duration() {
    return (this.length / bytesASecond) * 1000
  }

  async start(hear: (chunk: Bytes) => void) {
    this.recording = await startRecording((chunk) => {
      this.chunks.push(chunk)
      this.length += chunk.length
      hear(chunk)
    })
  }

  /** Frees the microphone. */
  stop() {
    return (this.stopped ??= Promise.race([this.recording?.stop(), clock.sleep(longestStop)]))
  }

  /** As players know it. */
  toFile() {
    return new File([waveHeader(this.length), join(this.chunks)], 'voice.wav', { type: 'audio/wav' })
  }
}

function waveHeader(length: number) {
  const header = new DataView(new ArrayBuffer(44))
  const write = (at: number, text: string) => [...text].forEach((sign, i) => header.setUint8(at + i, sign.charCodeAt(0)))
  write(0, 'RIFF')
  header.setUint32(4, 36 + length, true)
  write(8, 'WAVEfmt ')
  header.setUint32(16, 16, true)
  header.setUint16(20, 1, true)
  header.setUint16(22, 1, true)
  header.setUint32(24, samplesASecond, true)
  header.setUint32(28, bytesASecond, true)
  header.setUint16(32, 2, true)
  header.setUint16(34, 16, true)
  write(36, 'data')
  header.setUint32(40, length, true)
  return header
}
