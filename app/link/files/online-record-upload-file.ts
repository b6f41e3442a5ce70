/*
 * Carries an upload over to a worker: only the local id travels as JSON, and run() loads the
 * record afresh there before uploadFile sends it. Progress comes back to the main thread as events
 * that name the file by its uuid.
 */
import { toInteger, type JsonMap } from '#app/base/json.ts'
import { BaseThreadStaticMethod } from '#app/base/task.ts'
import { fireOnMain } from '#app/base/thread.ts'
import { registerType } from '#app/base/types.ts'
import { dbFileInfos } from '#app/data/file/db-file-info.ts'
import { UploadProgress } from '../compute/upload-progress.ts'
import { uploadFile } from './upload-file.ts'

/** Sends one stored file in a worker, which tells the page how far it is. */
export class OnlineRecordUploadFile extends BaseThreadStaticMethod {
  static override readonly typeName = 'OnlineRecordUploadFile'
  override isInitDatabase = true
  localId: number

  constructor(localId = 0) {
    super()
    this.localId = localId
  }

  override toJson(): JsonMap {
    return { ...super.toJson(), localId: this.localId }
  }

  override read(json: JsonMap) {
    super.read(json)
    this.localId = toInteger(json.localId) ?? 0
  }

  override async run() {
    const info = await dbFileInfos.get(this.localId)
    // A record that is gone gives false, the same answer as an upload that failed.
    return info ? uploadFile(info, (progress) => fireOnMain(new UploadProgress(progress, info.uuid))) : false
  }
}
registerType(OnlineRecordUploadFile)
