import { toInteger, toReal, type JsonMap } from '#app/base/json.ts'
import { BaseThreadStaticMethod } from '#app/base/task.ts'
import { registerType } from '#app/base/types.ts'

/** How much of a file (0 to 1) has been uploaded; `uuid` is that of the file's record. */
export class UploadProgress extends BaseThreadStaticMethod {
  static override readonly typeName = 'UploadProgress'
  progress: number
  uuid: number

  constructor(progress = 0, uuid = 0) {
    super()
    this.progress = progress
    this.uuid = uuid
  }

  override toJson(): JsonMap {
    return { ...super.toJson(), progress: this.progress, uuid: this.uuid }
  }

  override read(json: JsonMap) {
    super.read(json)
    this.progress = toReal(json.progress) ?? 0
    this.uuid = toInteger(json.uuid) ?? 0
  }
}

registerType(UploadProgress)
