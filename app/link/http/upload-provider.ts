import { getEnvironment } from '#app/base/environment.ts'
import { writeJson } from '#app/base/json.ts'
import { fields, headers, paths } from '#protocol/names.ts'
import { UserSession } from '../session/user-session.ts'
import { BaseProvider, type CallOptions } from './base-provider.ts'
import { GlobalDecoder } from './global-decoder.ts'

interface Slice {
  userId: number
  uniqueNumber: number
  /** Where the slice begins in the file. */
  position: number
  bytes: Blob
}

/** Calls that bring files. */
export class UploadProvider extends BaseProvider {
  static readonly instance = new UploadProvider()
  protected override timeout = 600_000

  protected override get baseUrl() {
    return getEnvironment().upload_domain
  }

  /** A file whose slices are there already isn't sent again. */
  uploadFileInfo(info: { toJson(): unknown }, file?: File, uploadProgress?: CallOptions['uploadProgress']) {
    const parameters = { file_info: writeJson(info.toJson()), is_slice_upload: file ? '0' : '1' }
    const uploadFile = file && { [fields.file]: file }
    return this.postForMessage(paths.uploadFileInfo, parameters, { uploadFile, uploadProgress, isBackground: true })
  }

  /** False when the server refuses the slice. */
  async uploadChunk({ userId, uniqueNumber, position, bytes }: Slice) {
    const session = encodeURIComponent(UserSession.instance.sessionId ?? '')
    const reply = await this.send(`${paths.uploadChunk}${userId}-${uniqueNumber}?session=${session}`, {
      headers: { 'Content-Type': 'application/octet-stream', [headers.uploadPosition]: String(position) },
      body: bytes,
      timeout: this.timeout,
    })
    if (reply.text === 'ok') return true
    // Fails unless this comes from the server: nobody else refuses a file.
    GlobalDecoder.fromText(reply.text, { isDisplayError: false })
    return false
  }

  /** The latest change by calendar id. */
  syncPhoto(lastUpdateTimes: Record<string, string>) {
    const parameters = { last_update_time: writeJson(lastUpdateTimes) }
    return this.postForMessage(paths.syncPhoto, parameters, { isBackground: true })
  }
}
