import { clock } from '#app/base/clock.ts'
import { open } from '#app/kit/navigation/stack.ts'
import { enterFullScreen, exitFullScreen } from '#app/kit/theme/theme.ts'
import { Flight } from './flight.ts'
import GalleryFrame from './GalleryFrame.vue'
import GalleryView from './GalleryView.vue'
import type { Viewed } from './slide.ts'

export interface GalleryOptions<Of extends Viewed> {
  /** The small picture on the page from which a photo comes and to which it goes back. */
  thumbnailOf?: (of: Of, index: number) => Element | null | undefined
}

interface Kind {
  /** Nothing plays, and nothing is dragged away. */
  isStill?: boolean
}

export function openGallery<Of extends Viewed>(
  viewed: readonly Of[],
  initialIndex: number,
  { isStill = false, thumbnailOf }: GalleryOptions<Of> & Kind = {},
) {
  const flight = new Flight(thumbnailOf)
  const props = { viewed, initialIndex, isStill, flight }
  const place = { name: 'gallery', frame: GalleryFrame, frameProps: { flight }, backSwipe: false }
  const entry = open(GalleryView, { props }, place)
  if (!isStill) void showWhole(entry.result)
}

async function showWhole(closed: Promise<unknown>) {
  await enterFullScreen()
  await closed
  await clock.sleep(500)
  await exitFullScreen()
}
