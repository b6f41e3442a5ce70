import type { DbFileInfo } from '#app/data/file/db-file-info.ts'
import { DbFileInfoSourceType } from '#app/data/file/file-kinds.ts'
import type { GalleryOptions } from './open-gallery.ts'

/** The viewer's code comes with its first use. */
const loadViewer = () => import('./open-gallery.ts')

/** One photo, or those of a strip. Nothing plays; a tap closes it. */
export async function showPhotoReview(tapped: DbFileInfo, { gallery = [] }: { gallery?: readonly DbFileInfo[] } = {}) {
  const shown = gallery.filter(({ sourceType }) => sourceType !== DbFileInfoSourceType.none)
  const { openGallery } = await loadViewer()
  openGallery(shown.length ? shown : [tapped], Math.max(shown.indexOf(tapped), 0), { isStill: true })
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
