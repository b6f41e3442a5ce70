/*
 * Joins PhotoReviewController to its view under one name; the view is imported when asked for.
 */
import { definePage } from '#app/kit/navigation/page.ts'
import { PhotoReviewController } from './photo-review-controller.ts'

export const photoReviewPage = definePage({
  name: 'photo-review',
  controller: PhotoReviewController,
  view: () => import('./PhotoReview.vue'),
})
