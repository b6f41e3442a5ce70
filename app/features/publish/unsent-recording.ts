import { addUserId } from '#app/base/login.ts'
import { debugLog } from '#app/base/log.ts'
import { files } from '#app/platform/files.ts'

/** What was said lies here until it is a record: the phone may end the app before anybody has understood it. */
export class UnsentRecording {
  private readonly path: string
  private keeping?: Promise<unknown>

  constructor(calendarUuid: number) {
    this.path = `Nimbra/Unsent/${addUserId(String(calendarUuid))}.wav`
  }

  keep(recording: File) {
    this.keeping = files
      .write(this.path, recording)
      .catch((error) => debugLog('A recording is not kept', { error, tag: 'publish' }))
  }

  /** Left over from the last time the app ran. */
  async find() {
    const recording = await files.read(this.path)
    return recording && new File([recording], 'voice.wav', { type: 'audio/wav' })
  }

  async remove() {
    await this.keeping
    await files.remove(this.path)
  }
}
