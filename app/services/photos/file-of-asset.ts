import type { DbAppsCalendar } from '#app/data/calendar/db-apps-calendar.ts'
import { inCalendar } from '#app/data/file/calendar-files.ts'
import { DbFileInfo } from '#app/data/file/db-file-info.ts'
import type { DbFileInfoSourceType } from '#app/data/file/file-kinds.ts'
import { dbFindFileInfoByAssetId, newDbFileInfoForAssetEntity } from '#app/data/file/gallery-import.ts'
import type { PhotoAsset } from '#app/platform/photo-library.ts'

/** What an entry shows of a chosen photo: the file that the user has of it already, or a new one, not saved yet. */
export async function fileOfAsset(asset: PhotoAsset, calendar: DbAppsCalendar, sourceType: DbFileInfoSourceType) {
  const known = await dbFindFileInfoByAssetId(asset, calendar)
  if (known) return known
  const info = new DbFileInfo(sourceType, { ...inCalendar(calendar), isAlbum: true })
  await newDbFileInfoForAssetEntity(asset, info, { isPermanentSync: true })
  return info
}
