import { dbFileInfos, type DbFileInfo } from '#app/data/file/db-file-info.ts'
import { DbFileInfoSourceType } from '#app/data/file/file-kinds.ts'
import type { BaseController } from '#app/kit/controller.ts'
import type { PhotoAsset } from '#app/platform/photo-library.ts'
import { filesOfAssets } from '#app/services/photos/files-of-assets.ts'
import { pickTessalyAssets } from './pick-assets.ts'

interface GalleryOptions {
  maxCount?: number
  /** What the user has chosen before is left out. */
  selectedFiles?: readonly DbFileInfo[]
  /** Files to attach; without it the records that the smart album has of the chosen photos. */
  isToUploadDbFileinfo?: boolean
}

/** Photos, films and recordings from the phone's library, as records that aren't saved yet; nothing when none was chosen. */
export async function pickGallery(page: BaseController, sourceType: DbFileInfoSourceType, options: GalleryOptions = {}) {
  const { maxCount = 4, selectedFiles = [], isToUploadDbFileinfo } = options
  const chosen = await pickTessalyAssets({ maxAssets: maxCount })
  if (!chosen?.length) return undefined
  const known = new Set(selectedFiles.map(({ photoId }) => photoId))
  const further = chosen.filter(({ id }) => !known.has(id))
  if (!isToUploadDbFileinfo) return albumRecordsOf(further)
  return Array.fromAsync(filesOfAssets(further, page.currentCalendar, sourceType))
}

async function albumRecordsOf(assets: readonly PhotoAsset[]) {
  const { importAlbum } = DbFileInfoSourceType
  const find = ({ id }: PhotoAsset) => dbFileInfos.where({ photoId: id, sourceType: importAlbum }).first()
  return (await Promise.all(assets.map(find))).filter((info) => info !== undefined)
}
