import { defineAsyncComponent } from 'vue'
import type { AttachFile } from '#app/data/file/attach-file.ts'
import type { DbFileInfo } from '#app/data/file/db-file-info.ts'
import { DbFileInfoSourceType } from '#app/data/file/file-kinds.ts'
import type { DbMenstruation } from '#app/data/menstruation/db-menstruation.ts'
import type { BaseController } from '#app/kit/controller.ts'
import type { EntryOptions } from '#app/kit/navigation/entry.ts'
import type { Page } from '#app/kit/navigation/page.ts'
import type { GalleryOptions } from './open-gallery.ts'
import type { LoadRecords } from './records/event-gallery-controller.ts'

/** The viewer's code comes with its first use. */
const loadViewer = () => import('./open-gallery.ts')

/** One photo, or those of a strip. Nothing plays; a tap closes it. */
export async function showPhotoReview(tapped: DbFileInfo, { gallery = [] }: { gallery?: readonly DbFileInfo[] } = {}) {
  const shown = gallery.filter(({ sourceType }) => sourceType !== DbFileInfoSourceType.none)
  const { openStillGallery } = await loadViewer()
  openStillGallery(shown.length ? shown : [tapped], Math.max(shown.indexOf(tapped), 0))
}

/** The pictures of a page that is being written. */
export async function showPhotoReviewForAttachFile(tapped: AttachFile, attachments: readonly AttachFile[]) {
  const shown = attachments.filter(({ file }) => file?.sourceType !== DbFileInfoSourceType.none)
  const { openStillGallery } = await loadViewer()
  openStillGallery(shown.map(({ of }) => of), Math.max(shown.indexOf(tapped), 0))
}

/** Photos and films with the days on which they were taken; films and live photos are played there. */
export async function showReviewPhotoAndAvPlayer(
  files: readonly DbFileInfo[],
  tapped: DbFileInfo,
  options: GalleryOptions<DbFileInfo> & { prevController?: BaseController } = {},
) {
  const { openPhotoReview } = await loadViewer()
  void openPhotoReview(files, Math.max(files.indexOf(tapped), 0), options)
}

/** The photos and films of an entry by their addresses; answers when the viewer is open. */
export async function showPhotoGalleryForNetworkUrls(
  urls: readonly string[],
  initialIndex: number,
  options?: GalleryOptions<string>,
) {
  const { openGallery } = await loadViewer()
  openGallery(urls, initialIndex, options)
}

export async function showPhotoGalleryForDbFileInfo(
  files: readonly DbFileInfo[],
  { initialIndex = 0, ...options }: GalleryOptions<DbFileInfo> & { initialIndex?: number } = {},
) {
  const { openGallery } = await loadViewer()
  openGallery(files, initialIndex, options)
}

/** Up and down from record to record, sideways through the photos and films of each. `load` brings further records. */
export async function showPhotoGalleryForDbMenstruation(
  records: readonly DbMenstruation[],
  initialIndex: number,
  load: LoadRecords,
  prevController: BaseController,
) {
  const { openEventGallery } = await loadViewer()
  void openEventGallery(prevController, { records, initialIndex, load })
}

/** For pages of other features that are made around photos: they come and go like the viewers here. */
export const showAsViewer = async (page: Page, options: EntryOptions) => (await loadViewer()).openAsViewer(page, options)

/** Photos and films that can be leafed through and zoomed as a part of a page. */
export const PhotoPager = defineAsyncComponent(() => import('./PhotoPager.vue'))
