import { BaseController } from '#app/kit/controller.ts'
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
    const { requestPhotoAndLocationPermission } = await import('#app/features/agreements/index.ts')
    this.isRefused = !(await requestPhotoAndLocationPermission({ showDialog: true }))
    if (this.isRefused) return
    await cacheSet(isShowHomeRecordTip, false)
    const { checkAndSyncPhotos } = await import('#app/services/photos/index-library.ts')
    await checkAndSyncPhotos()
  }

  disposeTutorial = () => cacheSet(isShowImportTuturial, false)
}
