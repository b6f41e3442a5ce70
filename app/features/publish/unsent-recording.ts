import { addUserId } from '#app/base/login.ts'
import { debugLog } from '#app/base/log.ts'
import { files } from '#app/platform/files.ts'
import type { Bytes } from '#protocol/bytes.ts'
import { waveHeader } from '#protocol/wave.ts'

const headerLength = waveHeader(0).byteLength

/** What is said lies here until it is a record: the phone may end the app while the user speaks, or before anybody has understood it. */
export class UnsentRecording {
  private readonly path: string
  /** How many pieces of the recording lie here. */
  private written = 0
  private doing: Promise<unknown> = Promise.resolve()

  constructor(calendarUuid: number) {
    this.path = `Nimbra/Unsent/${addUserId(String(calendarUuid))}.wav`
  }

  /** Hands on what is left over from the last time the app ran, or couldn't be stored. It stays until `send` answers that it is a record. */
  sendLeft(send: (recording: File) => Promise<boolean>) {
    return this.next(async () => {
      const left = await files.read(this.path)
      if (left && (await send(asWave(left)))) await files.remove(this.path)
      this.written = 0
    })
  }

  /** Takes all that was said so far, and writes what is new of it. */
  keep(pieces: readonly Bytes[]) {
    return this.next(async () => {
      const fresh = pieces.slice(this.written)
      await files.append(this.path, new Blob(this.written ? fresh : [waveHeader(0), ...fresh]))
      this.written += fresh.length
    })
  }

  remove() {
    return this.next(async () => {
      this.written = 0
      await files.remove(this.path)
    })
  }

  private next(step: () => Promise<unknown>) {
    return (this.doing = this.doing
      .then(step)
      .catch((error) => debugLog('A recording is not kept as it should', { error, tag: 'publish' })))
  }
}

/** Its length was unknown when it began. */
const asWave = (recording: File) =>
  new File([waveHeader(recording.size - headerLength), recording.slice(headerLength)], 'voice.wav', { type: 'audio/wav' })
