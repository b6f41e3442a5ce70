import type { DbFileInfo } from '#app/data/file/db-file-info.ts'
import type { DbFileInfoSourceType } from '#app/data/file/file-kinds.ts'
import type { BaseController } from '#app/kit/controller.ts'
import { AssetKinds } from '#app/platform/photo-library.ts'
import { filesOfAssets } from '#app/services/photos/files-of-assets.ts'
import { indexedPhotos } from '#app/services/photos/photo-index.ts'
import { pickTessalyAssets } from './pick-assets.ts'

interface GalleryOptions {
  maxCount?: number
  /** What the user has chosen before is left out. */
  selectedFiles?: readonly DbFileInfo[]
  /** Files to attach, recordings too; without it what the smart album has of the chosen photos. */
  isToUploadDbFileinfo?: boolean
}

/** What the user chooses from the phone's library, as records; nothing when he goes back. Files to attach aren't saved yet. */
export async function pickGallery(page: BaseController, sourceType: DbFileInfoSourceType, options: GalleryOptions = {}) {
  const { maxCount = 4, selectedFiles = [], isToUploadDbFileinfo } = options
  const kinds = isToUploadDbFileinfo ? AssetKinds.all : AssetKinds.image | AssetKinds.video
  const chosen = await pickTessalyAssets({ maxAssets: maxCount, kinds })
  if (!chosen?.length) return undefined
  const known = new Set(selectedFiles.map(({ photoId }) => photoId))
  const further = chosen.filter(({ id }) => !known.has(id))
  if (!isToUploadDbFileinfo) return indexedPhotos(further)
  return Array.fromAsync(filesOfAssets(further, page.currentCalendar, sourceType))
}
