import { shallowReactive } from 'vue'
import { add, now } from '#app/base/time.ts'
import type { DbAppsCalendar } from '#app/data/calendar/db-apps-calendar.ts'
import type { DbFileInfo } from '#app/data/file/db-file-info.ts'
import { DbFileInfoSourceType } from '#app/data/file/file-kinds.ts'
import { deleteFile } from '#app/data/file/local-copy.ts'
import { fileNamed } from '#app/data/file/waiting-files.ts'
import type { StorageMode } from '#app/data/record/storage-mode.ts'
import type { BaseController } from '#app/kit/controller.ts'
import { keepDraft } from '#app/kit/fields/keep-draft.ts'
import { uploadNow } from '#app/link/files/upload-now.ts'
import { photoLibrary, type PhotoAsset } from '#app/platform/photo-library.ts'
import { filesOfAssets } from '#app/services/photos/files-of-assets.ts'
import type { DbDraft } from '#app/store/db-drafts.ts'

interface Entered {
  /** By their addresses. */
  photos: readonly string[]
  /** By their ids in the phone's library. */
  awaited: readonly string[]
}

/** If the app ends before a photo is sent, it goes up by itself after this time. */
const patience = { minutes: 1 }

/** The photos of a record that isn't written yet. Each begins its way to the server at once. */
export class AddedPhotos {
  /** In the order of adding. */
  all: readonly DbFileInfo[] = []
  /** Those that were there when the app ended are there again. */
  back: Promise<unknown> = Promise.resolve()
  draft!: DbDraft
  /** Chosen in the phone's library, and still being copied. */
  private awaited: readonly string[] = []
  /** Left over from the last time, and still being looked up. */
  private returning: readonly string[] = []

  constructor() {
    return shallowReactive(this)
  }

  /** From now on the photos are there again after the app has ended. */
  keep(owner: BaseController, name: string) {
    const read = (): Entered => ({
      photos: [...this.returning, ...this.all.map((photo) => photo.getNetworkUri())],
      awaited: this.awaited,
    })
    this.draft = keepDraft(owner, name, read, (entered) => (this.back = this.bringBack(entered)))
  }

  async add(photo: DbFileInfo) {
    if (!photo.isSync) await prepare(photo)
    this.all = [...this.all, photo]
    void send(photo)
  }

  /** Those that were added before are left out. */
  async addAssets(
    assets: readonly PhotoAsset[],
    calendar: DbAppsCalendar,
    mode?: StorageMode,
    sourceType: DbFileInfoSourceType = DbFileInfoSourceType.record,
  ) {
    const added = new Set(this.all.map(({ photoId }) => photoId))
    const further = assets.filter(({ id }) => !added.has(id))
    this.awaited = further.map(({ id }) => id)
    try {
      for await (const photo of filesOfAssets(further, calendar, sourceType, mode)) await this.add(photo)
    } finally {
      this.awaited = []
    }
  }

  /** The app ended before these were copied. */
  async findAwaited() {
    await this.back
    const assets = await Promise.all(this.awaited.map((id) => photoLibrary.asset(id)))
    return assets.filter((asset) => asset !== undefined)
  }

  /** A file that an earlier record shows stays. */
  async delete(photo: DbFileInfo) {
    this.release([photo])
    await this.draft.save()
    await deleteFile(photo)
  }

  /** They belong to a record now. */
  release(photos: readonly DbFileInfo[]) {
    this.all = this.all.filter((photo) => !photos.includes(photo))
  }

  private async bringBack({ photos, awaited }: Entered) {
    Object.assign(this, { returning: photos, awaited })
    const found = await Promise.all([...new Set(photos)].map(fileNamed))
    this.all = [...found.filter((photo) => photo !== undefined), ...this.all]
    this.returning = []
    for (const photo of this.all) void send(photo)
  }
}

async function prepare(photo: DbFileInfo) {
  Object.assign(photo, { isPermanentSync: false, syncAt: add(now(), patience) })
  photo.openAIAnalysis()
  await photo.save()
}

async function send(photo: DbFileInfo) {
  const isSent = photo.isSync || (await uploadNow(photo))
  photo.progress = isSent ? 1 : undefined
}
