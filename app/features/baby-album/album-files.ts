import type { DbAppsCalendar } from '#app/data/calendar/db-apps-calendar.ts'
import { dbFileInfos } from '#app/data/file/db-file-info.ts'
import { DbFileInfoFileType, DbFileInfoSourceType } from '#app/data/file/file-kinds.ts'
import { isOf } from '#app/data/file/gallery-import.ts'
import type { PhotoAsset } from '#app/platform/photo-asset.ts'
import { and, or } from '#app/store/condition.ts'

const { image, video } = DbFileInfoFileType

/** The calendar's pictures and films. Those from before it had its number know it by its uuid. */
export const picturesOf = ({ uuid, remoteId = 0 }: DbAppsCalendar) =>
  dbFileInfos
    .where({ isDelete: false }, ({ fileType }) => fileType.isIn([image, video]))
    .where(({ calendarId, calendarUuid }) => or(calendarUuid.is(uuid), and(calendarId.is(remoteId), calendarId.above(0))))

/** What the family has put into the album. */
export const albumOf = (calendar: DbAppsCalendar) => picturesOf(calendar).where({ sourceType: DbFileInfoSourceType.photo })

/** Another phone may have given the same id to another photo. */
export async function isInAlbum(calendar: DbAppsCalendar, asset: PhotoAsset) {
  const sameId = await albumOf(calendar).where({ photoId: asset.id }).find()
  return sameId.some((file) => isOf(file, asset))
}
