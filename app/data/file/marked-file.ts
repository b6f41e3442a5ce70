import { toBoolean, toInteger } from '#app/base/json.ts'
import { AttributeMixin } from '#app/data/record/attribute-mixin.ts'
import { SyncDbInterface } from '#app/data/record/sync-db-interface.ts'
import { QNAssetEntity } from './asset-entity.ts'
import { DbFileInfoAttribute as Key } from './file-kinds.ts'

/** What a file record notes of its file, and the companions that it names. */
export abstract class MarkedFile extends AttributeMixin(SyncDbInterface) {
  /** The entry of the phone's photo library that the file came from. */
  getEntity() {
    return this.findAttr(QNAssetEntity)
  }

  isScreenshot() {
    return this.has(Key.isScreenshot)
  }

  setScreenshot() {
    this.setAttr(Key.isScreenshot, true)
  }

  setLivePhoto() {
    this.setAttr(Key.isLivePhoto, true)
  }

  /** The phone's photo library has the photo no longer. */
  isAssetEntityDeleted() {
    return this.has(Key.isAssetEntityDeleted)
  }

  openAIAnalysis() {
    this.setAttr(Key.needAIAnalysis, true)
  }

  getVideoThumbnailUniqueNumber() {
    return this.getAttr(Key.videoThumbnailUniqueNumber, toInteger)
  }

  getLivePhotoVideoUniqueNumber() {
    return this.getAttr(Key.livePhotoVideoUniqueNumber, toInteger)
  }

  protected has(mark: Key) {
    return this.getAttr(mark, toBoolean) ?? false
  }
}
