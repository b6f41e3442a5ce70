/*
 * Carries an upload error as a packable task: `toJson` and `read` take the text across threads,
 * and `run` shows it to the user in a snackbar for ten seconds.
 */
import { toText, type JsonMap } from '#app/base/json.ts'
import { BaseThreadStaticMethod } from '#app/base/task.ts'
import { registerType } from '#app/base/types.ts'
import { notices } from '../notices.ts'

/** Tells the user that the server doesn't take a file. */
export class EventUploadFileError extends BaseThreadStaticMethod {
  static override readonly typeName = 'EventUploadFileError'
  error: string

  constructor(error = '') {
    super()
    this.error = error
  }

  override toJson(): JsonMap {
    return { ...super.toJson(), error: this.error }
  }

  override read(json: JsonMap) {
    super.read(json)
    // A missing text becomes empty, as with the constructor's default.
    this.error = toText(json.error) ?? ''
  }

  override async run() {
    notices().snackbar('文件上传错误', this.error, { duration: 10_000 })
  }
}
registerType(EventUploadFileError)
