import { debugLog } from '#app/base/log.ts'
import type { DbAppsCalendar } from '#app/data/calendar/db-apps-calendar.ts'
import type { DbFileInfo } from '#app/data/file/db-file-info.ts'
import { DbFileInfoSourceType } from '#app/data/file/file-kinds.ts'
import { getAssetEntity } from '#app/data/file/gallery-asset.ts'
import { PhotoIsGone } from '#app/data/file/gallery-import.ts'
import { deleteFile } from '#app/data/file/local-copy.ts'
import { VoiceRecordContext } from '#app/data/menstruation/voice-record-context.ts'
import { snackbar } from '#app/kit/feedback/snackbar.ts'
import { photoLibrary } from '#app/platform/photo-library.ts'
import { fileOfAsset } from '#app/services/photos/files-of-assets.ts'
import { MenstruationServices } from '#app/services/records/menstruation-services.ts'
import type { DbDraft } from '#app/store/db-drafts.ts'

/**
 * Makes one record of the photos and answers how many of them the phone has no longer. The record is stored together with its
 * files or not at all; then the user knows why, and nothing goes up.
 */
export async function publishPhotos(photos: readonly DbFileInfo[], say: string, calendar: DbAppsCalendar, draft?: DbDraft) {
  const files: DbFileInfo[] = []
  const copies: DbFileInfo[] = []
  try {
    for (const photo of photos) {
      const file = await fileFor(photo, calendar)
      if (file) files.push(file)
      if (file && isHeldBack(file)) copies.push(file)
    }
    const missing = photos.length - files.length
    if (missing && !(await photoLibrary.isOpen())) throw tell(new Error('没有相册权限，照片没有发布'))
    if (!files.length) throw tell(new PhotoIsGone())
    const besides = [...copies, ...photos.filter(({ isFromCamera }) => isFromCamera)]
    besides.forEach(release)
    const recordContext = VoiceRecordContext.of({ say, images: files.map((file) => file.getNetworkUri()) })
    await MenstruationServices.webSocketSendRecordContext(calendar, { recordContext, besides, drafts: draft && [draft] })
    return missing
  } catch (error) {
    for (const copy of copies) await takeBack(copy)
    throw error
  }
}

/** Made for a record that isn't stored yet. */
const isHeldBack = ({ isSync, isPermanentSync }: DbFileInfo) => isPermanentSync && !isSync

/** The album's own rows stay in the album. A copy is noted at once: if the app ends here, the next attempt finds it. */
async function fileFor(photo: DbFileInfo, calendar: DbAppsCalendar) {
  if (photo.isFromCamera) return photo
  try {
    const asset = await getAssetEntity(photo)
    const file = asset && (await fileOfAsset(asset, calendar, DbFileInfoSourceType.record))
    if (file && !file.localId) await file.save({ silent: true })
    return file
  } catch (error) {
    if (error instanceof PhotoIsGone) return undefined
    throw tell(error as Error)
  }
}

function tell(error: Error) {
  snackbar('错误', error.message)
  return error
}

function release(file: DbFileInfo) {
  file.isPermanentSync = false
  file.openAIAnalysis()
}

/** It was made for this record alone. */
async function takeBack(file: DbFileInfo) {
  try {
    file.isPermanentSync = true
    await deleteFile(file)
  } catch (error) {
    debugLog('The copy of a photo was not removed', { error, tag: 'album' })
  }
}
