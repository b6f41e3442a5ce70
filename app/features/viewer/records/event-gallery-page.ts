/*
 * Joins EventGalleryController to its view under one name; the view is imported when asked for.
 */
import { definePage } from '#app/kit/navigation/page.ts'
import { EventGalleryController } from './event-gallery-controller.ts'

export const eventGalleryPage = definePage({
  name: 'event-gallery',
  controller: EventGalleryController,
  view: () => import('./EventGalleryView.vue'),
})
