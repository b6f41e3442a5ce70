/*
 * Ties the review's controller to its view, which is loaded on demand.
 */
import { definePage } from '#app/kit/navigation/page.ts'
import { ImportGalleryPhotoReviewController } from './import-review-controller.ts'

export const importReviewPage = definePage({
  name: 'import-review',
  controller: ImportGalleryPhotoReviewController,
  view: () => import('./ImportGalleryPhotoReview.vue'),
})
