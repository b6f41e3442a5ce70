import { defineAsyncComponent } from 'vue'
import type { AttachFile } from '#app/data/file/attach-file.ts'
import type { DbFileInfo } from '#app/data/file/db-file-info.ts'
import { DbFileInfoSourceType } from '#app/data/file/file-kinds.ts'
import type { DbMenstruation } from '#app/data/menstruation/db-menstruation.ts'
import type { BaseController } from '#app/kit/controller.ts'
import type { EntryOptions } from '#app/kit/navigation/entry.ts'
import { openWith } from '#app/kit/navigation/open-with.ts'
import type { Page } from '#app/kit/navigation/page.ts'
import type { GalleryOptions } from './open-gallery.ts'
import type { LoadRecords } from './records/event-gallery-controller.ts'
import type { Viewed } from './slide.ts'

/** The viewer's code comes with its first use. */
const withViewer = <Answer>(show: (viewer: typeof import('./open-gallery.ts')) => Answer) =>
  openWith(() => import('./open-gallery.ts'), show)

/** One photo, or those of a strip. Nothing plays; a tap closes it. */
export function showPhotoReview(
  tapped: DbFileInfo,
  { gallery = [], ...options }: GalleryOptions<DbFileInfo> & { gallery?: readonly DbFileInfo[] } = {},
) {
  const shown = gallery.filter(({ sourceType }) => sourceType !== DbFileInfoSourceType.none)
  const index = Math.max(shown.indexOf(tapped), 0)
  return withViewer(({ openStillGallery }) => openStillGallery(shown.length ? shown : [tapped], index, options))
}

/** The pictures of a page that is being written. */
export function showPhotoReviewForAttachFile(
  tapped: AttachFile,
  attachments: readonly AttachFile[],
  options?: GalleryOptions<Viewed>,
) {
  const shown = attachments.filter(({ file }) => file?.sourceType !== DbFileInfoSourceType.none)
  const index = Math.max(shown.indexOf(tapped), 0)
  return withViewer(({ openStillGallery }) => openStillGallery(shown.map(({ of }) => of), index, options))
}

/** Photos and films with the days on which they were taken; films and live photos are played there. */
export async function showReviewPhotoAndAvPlayer(
  files: readonly DbFileInfo[],
  tapped: DbFileInfo,
  options: GalleryOptions<DbFileInfo> & { prevController?: BaseController } = {},
) {
  await withViewer(({ openPhotoReview }) => void openPhotoReview(files, Math.max(files.indexOf(tapped), 0), options))
}

/** The photos and films of an entry by their addresses; answers when the viewer is open. */
export async function showPhotoGalleryForNetworkUrls(
  urls: readonly string[],
  initialIndex: number,
  options?: GalleryOptions<string>,
) {
  await withViewer(({ openGallery }) => openGallery(urls, initialIndex, options))
}

export async function showPhotoGalleryForDbFileInfo(
  files: readonly DbFileInfo[],
  { initialIndex = 0, ...options }: GalleryOptions<DbFileInfo> & { initialIndex?: number } = {},
) {
  await withViewer(({ openGallery }) => openGallery(files, initialIndex, options))
}

/** Up and down from record to record, sideways through the photos and films of each. `load` brings further records. */
export async function showPhotoGalleryForDbMenstruation(
  records: readonly DbMenstruation[],
  initialIndex: number,
  load: LoadRecords,
  prevController: BaseController,
  options?: GalleryOptions<string>,
) {
  await withViewer(({ openEventGallery }) => void openEventGallery(prevController, { records, initialIndex, load }, options))
}

/** For pages of other features that are made around photos: they come and go like the viewers here. */
export const showAsViewer = (page: Page, options: EntryOptions) =>
  withViewer(({ openAsViewer }) => openAsViewer(page, options))

/** Photos and films that can be leafed through and zoomed as a part of a page. */
export const PhotoPager = defineAsyncComponent(() => import('./PhotoPager.vue'))
