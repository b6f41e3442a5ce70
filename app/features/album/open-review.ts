import type { DbFileInfo } from '#app/data/file/db-file-info.ts'
import { showAsViewer } from '#app/features/viewer/index.ts'
import type { BaseController } from '#app/kit/controller.ts'
import { openWith } from '#app/kit/navigation/open-with.ts'

interface Options {
  /** Begins with the description being written. */
  expandThumbnailBar?: boolean
}

/** Answers when the user has left; what he has published is a record by then. */
export async function showImportGalleryPhotoReview(
  first: DbFileInfo,
  prevController: BaseController,
  files: readonly DbFileInfo[],
  { expandThumbnailBar: isExpanded = false }: Options = {},
) {
  const options = { prevController, argv: { files, first, isExpanded } }
  await openWith(() => import('./import-review/import-review-page.ts'), (code) => showAsViewer(code.importReviewPage, options))
}
