import { shallowReactive } from 'vue'
import type { DbAppsCalendar } from '#app/data/calendar/db-apps-calendar.ts'
import type { DbFileInfo } from '#app/data/file/db-file-info.ts'
import { DbFileInfoSourceType } from '#app/data/file/file-kinds.ts'
import { deleteFile } from '#app/data/file/local-copy.ts'
import { uploadNow } from '#app/link/files/upload-now.ts'
import type { PhotoAsset } from '#app/platform/photo-library.ts'
import { filesOfAssets } from '#app/services/photos/files-of-assets.ts'

/** The photos of a record that isn't written yet. Each begins its way to the server at once. */
export class AddedPhotos {
  /** In the order of adding. */
  all: readonly DbFileInfo[] = []
  /** Files that exist for this record alone, so far. */
  private readonly made = new Set<DbFileInfo>()

  constructor() {
    return shallowReactive(this)
  }

  async add(photo: DbFileInfo) {
    if (!photo.localId) this.made.add(photo)
    if (!photo.isSync) await prepare(photo)
    this.all = [...this.all, photo]
    void send(photo)
  }

  /** Those that were added before are left out. */
  async addAssets(assets: readonly PhotoAsset[], calendar: DbAppsCalendar) {
    const added = new Set(this.all.map(({ photoId }) => photoId))
    const further = assets.filter(({ id }) => !added.has(id))
    for await (const photo of filesOfAssets(further, calendar, DbFileInfoSourceType.record)) await this.add(photo)
  }

  /** A file that an earlier record shows stays. */
  async delete(photo: DbFileInfo) {
    const isOwn = this.made.has(photo)
    this.release([photo])
    if (isOwn) await deleteFile(photo)
  }

  /** They belong to a record now. */
  release(photos: readonly DbFileInfo[]) {
    this.all = this.all.filter((photo) => !photos.includes(photo))
    for (const photo of photos) this.made.delete(photo)
  }
}

async function prepare(photo: DbFileInfo) {
  photo.isPermanentSync = true
  photo.openAIAnalysis()
  await photo.save()
}

async function send(photo: DbFileInfo) {
  const isSent = photo.isSync || (await uploadNow(photo))
  photo.progress = isSent ? 1 : undefined
}
