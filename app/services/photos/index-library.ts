import { clock } from '#app/base/clock.ts'
import { eventBus } from '#app/base/events.ts'
import { getUserId, isLogin } from '#app/base/login.ts'
import { debugLog } from '#app/base/log.ts'
import { EventPhotoAnalyzerProgress } from '#app/data/app-events/photo-events.ts'
import { missingPhotos } from '#app/data/file/album-photos.ts'
import { dbFileInfos } from '#app/data/file/db-file-info.ts'
import { getAssetEntity } from '#app/data/file/gallery-asset.ts'
import { AssetKinds, photoLibrary, type PhotoAsset } from '#app/platform/photo-library.ts'
import { CacheAttribute } from '#app/store/cache-attribute.ts'
import { cacheGet, cacheSet } from '#app/store/db-cache.ts'
import { takeIntoIndex } from './photo-index.ts'

const pageSize = 150
/** Others get their turn with the database after each page. */
const pause = 20
const kinds = AssetKinds.image | AssetKinds.video

let running: Promise<void> | undefined

/** Brings the user's index in step with the phone's library. Whoever asks meanwhile waits for the same run. */
export const syncAllPhotos = () => (running ??= followLibrary().finally(() => (running = undefined)))

/** Only for who has switched the album on: from then on it keeps itself up to date. */
export async function checkAndSyncPhotos() {
  const isOn = isLogin() && (await cacheGet(CacheAttribute.isShowHomeRecordTip)) !== undefined
  if (!isOn || !(await photoLibrary.isOpen())) return
  await syncAllPhotos().catch((error) => debugLog('The photo index is not up to date', { error, tag: 'photos' }))
}

/** What changes in the library, or who uses the phone, while it is looked through may have been missed. */
async function followLibrary() {
  let isOutdated = true
  const cancel = photoLibrary.onChange(() => (isOutdated = true))
  try {
    while (isOutdated && isLogin()) {
      isOutdated = false
      const userId = getUserId()
      await indexLibrary(userId)
      isOutdated ||= userId !== getUserId()
    }
  } finally {
    cancel()
  }
}

async function indexLibrary(userId: number) {
  if ((await cacheGet(CacheAttribute.isShowHomeRecordTip)) === undefined)
    await cacheSet(CacheAttribute.isShowHomeRecordTip, false)
  const count = await photoLibrary.count({ kinds })
  const present: string[] = []
  for (let page = 0; getUserId() === userId; page++) {
    const assets = await photoLibrary.page(page, pageSize, { kinds })
    if (!assets.length) break
    await takeIntoIndex(assets.filter(isShowable), userId)
    for (const { id } of assets) present.push(id)
    eventBus.fire(new EventPhotoAnalyzerProgress(Math.min(present.length / count, 0.99)))
    await clock.sleep(pause)
  }
  if (getUserId() !== userId) return
  await noteMissing(userId, present)
  eventBus.fire(new EventPhotoAnalyzerProgress(1))
}

/** The phone doesn't know the size of a photo that it can't read. */
const isShowable = ({ type, width }: PhotoAsset) => type !== 1 || width !== 0

/** The library is asked once more for each: only it knows whether a photo is gone. */
async function noteMissing(userId: number, present: readonly string[]) {
  for (const localId of await missingPhotos({ userId, present })) {
    const photo = await dbFileInfos.get(localId)
    if (photo) await getAssetEntity(photo)
  }
}
