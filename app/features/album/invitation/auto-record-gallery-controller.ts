import { BaseController } from '#app/kit/controller.ts'
import { openWith } from '#app/kit/navigation/open-with.ts'
import { CacheAttribute } from '#app/store/cache-attribute.ts'
import { cacheNow, cacheSet } from '#app/store/db-cache.ts'

const { isShowHomeRecordTip, isShowImportTuturial } = CacheAttribute

/** Offers the album until the user has it. */
export class AutoRecordGalleryController extends BaseController {
  /** He is asked again at the next start. */
  private isRefused = false

  get isShowHomeRecordTip() {
    return !this.isRefused && (cacheNow<boolean>(isShowHomeRecordTip) ?? true)
  }

  get isShowImportTutorial() {
    return this.isShowHomeRecordTip && (cacheNow<boolean>(isShowImportTuturial) ?? true)
  }

  async onSetAutoRecord() {
    const isGiven = await openWith(() => import('#app/features/agreements/index.ts'), (agreements) =>
      agreements.requestPhotoAndLocationPermission({ showDialog: true }),
    )
    // Nobody has asked him when the question didn't come.
    if (isGiven === undefined) return
    this.isRefused = !isGiven
    if (this.isRefused) return
    await cacheSet(isShowHomeRecordTip, false)
    const { checkAndSyncPhotos } = await import('#app/services/photos/index-library.ts')
    await checkAndSyncPhotos()
  }

  disposeTutorial = () => cacheSet(isShowImportTuturial, false)
}
