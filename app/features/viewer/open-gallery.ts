import { clock, stopwatch } from '#app/base/clock.ts'
import type { DbFileInfo } from '#app/data/file/db-file-info.ts'
import type { BaseController } from '#app/kit/controller.ts'
import { afterDoubleTap, longestDoubleTap } from '#app/kit/double-tap.ts'
import { secondTapWithin } from '#app/kit/fingers/fingers.ts'
import type { EntryOptions } from '#app/kit/navigation/entry.ts'
import { openWith } from '#app/kit/navigation/open-with.ts'
import type { ArgvOf, Content, Page } from '#app/kit/navigation/page.ts'
import { open, topEntry } from '#app/kit/navigation/stack.ts'
import { enterFullScreen, exitFullScreen } from '#app/kit/theme/theme.ts'
import { Flight } from './flight.ts'
import { Gallery } from './gallery.ts'
import GalleryFrame from './GalleryFrame.vue'
import GalleryView from './GalleryView.vue'
import { eventGalleryPage } from './records/event-gallery-page.ts'
import { photoReviewPage } from './review/photo-review-page.ts'
import type { Viewed } from './slide.ts'

export interface GalleryOptions<Of extends Viewed> {
  /** The small picture on the page from which a photo comes and to which it goes back. */
  thumbnailOf?: (of: Of, index: number) => Element | null | undefined
}

/** Nothing plays, and nothing is dragged away. */
export function openStillGallery<Of extends Viewed>(
  viewed: readonly Of[],
  initialIndex: number,
  { thumbnailOf }: GalleryOptions<Of> = {},
) {
  const gallery = new Gallery(viewed, { initialIndex, tap: afterDoubleTap(() => entry.close(), secondTapWithin) })
  const entry = openViewer(GalleryView, new Flight(thumbnailOf), { props: { gallery, isStill: true } })
}

export function openGallery<Of extends Viewed>(
  viewed: readonly Of[],
  initialIndex: number,
  { thumbnailOf }: GalleryOptions<Of> = {},
) {
  const close = () => entry.close()
  const gallery = new Gallery(viewed, { initialIndex, close, tap: afterDoubleTap(close, secondTapWithin) })
  const entry = openViewer(GalleryView, new Flight(thumbnailOf), { props: { gallery } })
  void showWhole(entry.result)
}

/** With the day on which each was taken, and what films and live photos are played with. */
export const openPhotoReview = (
  files: readonly DbFileInfo[],
  initialIndex: number,
  { prevController, thumbnailOf }: GalleryOptions<DbFileInfo> & Pick<EntryOptions, 'prevController'>,
) => openAsViewer(photoReviewPage, { prevController, argv: { files, initialIndex } }, new Flight(thumbnailOf))

/** The photos and films of records, with their words. */
export const openEventGallery = (
  prevController: BaseController,
  argv: ArgvOf<typeof eventGalleryPage>,
  { thumbnailOf }: GalleryOptions<string> = {},
) => openAsViewer(eventGalleryPage, { prevController, argv }, new Flight(thumbnailOf))

/** Its first element darkens the page below, and its second one holds the photos. Answers when it has closed. */
export const openAsViewer = (page: Page, options: EntryOptions, flight = new Flight()) =>
  openWith(() => page.load(), () => {
    const { result } = openViewer(page, flight, options)
    void showWhole(result)
    return result
  })

let sinceOpening = () => Infinity

/**
 * Above the page, which stays visible while a photo comes from there, is pulled away or goes back. Whoever taps twice
 * opens one: the second tap may still reach the page.
 */
function openViewer(view: Content, flight: Flight, { props, ...options }: EntryOptions) {
  const top = topEntry()
  if (top?.name === 'gallery' && sinceOpening() < longestDoubleTap) return top
  const place = { name: 'gallery', frame: GalleryFrame, frameProps: { flight }, backSwipe: false }
  sinceOpening = stopwatch()
  return open(view, { ...options, props: { ...props, flight } }, place)
}

let openViewers = 0

/** The phone's own bars are gone for as long as a viewer is there, also when one lies on another. */
async function showWhole(closed: Promise<unknown>) {
  openViewers++
  await enterFullScreen()
  await closed
  await clock.sleep(500)
  if (--openViewers === 0) await exitFullScreen()
}
