import type { DbFileInfo } from '#app/data/file/db-file-info.ts'
import type { BaseController } from '#app/kit/controller.ts'
import { tellNotOpenYet } from '#app/kit/navigation/routes.ts'

export async function showImportGalleryPhotoReview(
  _photo: DbFileInfo,
  _prevController: BaseController,
  _photos: readonly DbFileInfo[],
  _options: { expandThumbnailBar?: boolean } = {},
) {
  tellNotOpenYet()
}
