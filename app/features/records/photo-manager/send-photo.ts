import { shallowReactive } from 'vue'
import { debugLog } from '#app/base/log.ts'
import type { DbFileInfo } from '#app/data/file/db-file-info.ts'
import { uploadNow } from '#app/link/files/upload-now.ts'

/** With those that wait for their turn, whichever page sent them. */
const underway = shallowReactive(new Set<DbFileInfo>())
let last = Promise.resolve()

export const isUnderway = (file: DbFileInfo) => underway.has(file)

/** Photos go up one after another; one that doesn't get through holds up nobody. */
export function sendPhoto(file: DbFileInfo): Promise<void> {
  underway.add(file)
  return (last = last.then(() => send(file)))
}

async function send(file: DbFileInfo) {
  try {
    if (!file.isSync && !file.isDelete) await uploadNow(file)
  } catch (error) {
    debugLog('A photo was not sent', { error, tag: 'photos' })
  } finally {
    file.progress = undefined
    underway.delete(file)
  }
}

/** Also a photo that the server has refused. */
export async function sendAgain(file: DbFileInfo) {
  Object.assign(file, { isUploadError: false, isError: false, error: undefined, isPermanentSync: false })
  await file.save({ isSync: false })
  await sendPhoto(file)
}
