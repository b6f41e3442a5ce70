import type { DbFileInfo } from '#app/data/file/db-file-info.ts'
import { showAsViewer } from '#app/features/viewer/index.ts'
import { definePage } from '#app/kit/navigation/page.ts'
import { ImportGalleryPhotoReviewController, type ImportGalleryPhotoReviewInterface } from './import-review-controller.ts'

export type { ImportGalleryPhotoReviewInterface } from './import-review-controller.ts'

const importReviewPage = definePage({
  name: 'import-review',
  controller: ImportGalleryPhotoReviewController,
  view: () => import('./ImportGalleryPhotoReview.vue'),
})

interface Options {
  /** Begins with the description being written. */
  expandThumbnailBar?: boolean
}

/** Answers when the user has left; what he has published is a record by then. */
export const showImportGalleryPhotoReview = (
  first: DbFileInfo,
  opener: ImportGalleryPhotoReviewInterface,
  files: readonly DbFileInfo[],
  { expandThumbnailBar: isExpanded = false }: Options = {},
) => showAsViewer(importReviewPage, { prevController: opener, argv: { files, first, isExpanded, opener } })
