import { debugLog } from '#app/base/log.ts'
import type { DbAppsCalendar } from '#app/data/calendar/db-apps-calendar.ts'
import { inCalendar } from '#app/data/file/calendar-files.ts'
import { DbFileInfo } from '#app/data/file/db-file-info.ts'
import { DbFileInfoSourceType } from '#app/data/file/file-kinds.ts'
import { dbFindFileInfoByAssetId, newDbFileInfoForAssetEntity } from '#app/data/file/gallery-import.ts'
import { notices } from '#app/link/notices.ts'
import type { StorageMode } from '#app/data/record/storage-mode.ts'
import type { PhotoAsset } from '#app/platform/photo-library.ts'

/** What an entry shows of chosen photos, one after another. Those that can't be had are left out, and the user reads why. */
export async function* filesOfAssets(
  assets: readonly PhotoAsset[],
  calendar: DbAppsCalendar | undefined,
  sourceType: DbFileInfoSourceType,
  mode?: StorageMode,
) {
  let failure: Error | undefined
  for (const asset of assets) {
    try {
      yield await fileOfAsset(asset, calendar, sourceType, mode)
    } catch (error) {
      debugLog('A photo was not added', { error, tag: 'photos' })
      failure = error as Error
    }
  }
  if (failure) notices().snackbar('错误', failure.message)
}

/**
 * The file that the user has of it already, or a new one, not saved yet. An entry of another mode than its calendar says
 * which. What lies in no calendar waits for none.
 */
export async function fileOfAsset(
  asset: PhotoAsset,
  calendar: DbAppsCalendar | undefined,
  sourceType: DbFileInfoSourceType,
  mode?: StorageMode,
) {
  const place = inCalendar(calendar, mode)
  const known = await dbFindFileInfoByAssetId(asset, place.storageMode, sourceType === DbFileInfoSourceType.post)
  if (known?.isSync) known.progress = 1
  if (known && (known.isSync || calendar || !known.calendarUuid)) return known
  const info = new DbFileInfo(sourceType, { ...place, isAlbum: true })
  await newDbFileInfoForAssetEntity(asset, info, { isPermanentSync: true })
  return info
}
