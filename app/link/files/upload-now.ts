import { eventBus } from '#app/base/events.ts'
import { debugLog } from '#app/base/log.ts'
import type { DbFileInfo } from '#app/data/file/db-file-info.ts'
import { staysHere } from '#app/data/record/storage-mode.ts'
import { compute } from '../compute/compute.ts'
import { UploadProgress } from '../compute/upload-progress.ts'
import { OnlineRecordUploadFile } from './online-record-upload-file.ts'

/**
 * For a page that has just added a stored file: sends it and shows on it how far it is. False when it isn't on the
 * server yet; the upload queue then goes on. Files of a private calendar stay here, and that is right.
 */
export async function uploadNow(info: DbFileInfo): Promise<boolean> {
  if (staysHere(info.storageMode)) return true
  const cancel = eventBus.on(UploadProgress, ({ uuid, progress }) => {
    if (uuid === info.uuid) info.progress = progress
  })
  try {
    return await compute<boolean>(new OnlineRecordUploadFile(info.localId), { isGlobalDispatch: true })
  } catch (error) {
    debugLog('A file could not be sent', { error, tag: 'files' })
    info.isPermanentSync = false
    await info.save({ isSync: false })
    return false
  } finally {
    cancel()
  }
}
