import type { DbFileInfo } from '#app/data/file/db-file-info.ts'
import type { DbFileInfoSourceType } from '#app/data/file/file-kinds.ts'
import type { BaseController } from '#app/kit/controller.ts'
import { filesOfAssets } from '#app/services/photos/files-of-assets.ts'
import { photosInAlbum } from '#app/services/photos/photos-in-album.ts'
import { pickTessalyAssets } from './pick-assets.ts'

interface GalleryOptions {
  maxCount?: number
  /** What the user has chosen before is left out. */
  selectedFiles?: readonly DbFileInfo[]
  /** Files to attach; without it what the smart album has of the chosen photos. */
  isToUploadDbFileinfo?: boolean
}

/** Photos, films and recordings from the phone's library, as records; nothing when none was chosen. Files to attach aren't saved yet. */
export async function pickGallery(page: BaseController, sourceType: DbFileInfoSourceType, options: GalleryOptions = {}) {
  const { maxCount = 4, selectedFiles = [], isToUploadDbFileinfo } = options
  const chosen = await pickTessalyAssets({ maxAssets: maxCount })
  if (!chosen?.length) return undefined
  const known = new Set(selectedFiles.map(({ photoId }) => photoId))
  const further = chosen.filter(({ id }) => !known.has(id))
  if (!isToUploadDbFileinfo) return photosInAlbum(further)
  return Array.fromAsync(filesOfAssets(further, page.currentCalendar, sourceType))
}
