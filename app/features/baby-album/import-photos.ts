import { debugLog } from '#app/base/log.ts'
import { now } from '#app/base/time.ts'
import type { DbAppsCalendar } from '#app/data/calendar/db-apps-calendar.ts'
import { inCalendar } from '#app/data/file/calendar-files.ts'
import { DbFileInfo } from '#app/data/file/db-file-info.ts'
import { DbFileInfoSourceType } from '#app/data/file/file-kinds.ts'
import { newDbFileInfoForAssetEntity } from '#app/data/file/gallery-import.ts'
import { DbTagType } from '#app/data/tag/tag-keys.ts'
import type { PhotoAsset } from '#app/platform/photo-asset.ts'
import { pickImage } from '#app/services/photos/take-photo.ts'
import { TagServices } from '#app/services/tags/tag-services.ts'
import { isInAlbum } from './album-files.ts'
import { yearName } from './album-years.ts'

/** Takes photos into the album, one after another. Answers why some of them aren't there. */
export async function importPhotos(assets: readonly PhotoAsset[], calendar: DbAppsCalendar) {
  const failures: Error[] = []
  for (const asset of assets) {
    try {
      await importPhoto(asset, calendar)
    } catch (error) {
      debugLog('A photo is not in the album', { error, tag: 'photos' })
      failures.push(error as Error)
    }
  }
  return failures
}

/** Once, and always as a file of its own: what a record or another album shows of the same photo stays theirs. */
async function importPhoto(asset: PhotoAsset, calendar: DbAppsCalendar) {
  if (await isInAlbum(calendar, asset)) return
  const info = new DbFileInfo(DbFileInfoSourceType.photo, { ...inCalendar(calendar), isAlbum: true })
  await newDbFileInfoForAssetEntity(asset, info)
  await keepInAlbum(info, calendar)
}

/** Into the album with the phone's camera. */
export async function takePhoto(calendar: DbAppsCalendar) {
  const info = await pickImage(calendar, DbFileInfoSourceType.photo)
  if (info) await keepInAlbum(Object.assign(info, { createDateTime: now() }), calendar)
}

/** The year comes first: the album shows no photo without it. */
async function keepInAlbum(info: DbFileInfo, calendar: DbAppsCalendar) {
  const year = info.createDateTime && yearName(info.createDateTime)
  const tags = TagServices.getCalendarInstance({ calendar })
  if (year && !tags.getTag(year)?.hasType(DbTagType.photoYearTag)) await tags.addTag(year, DbTagType.photoYearTag)
  await info.save()
}
