import { eventBus } from '#app/base/events.ts'
import { photoLibrary, type PhotoAsset } from '#app/platform/photo-library.ts'
import { dbFileInfos, type DbFileInfo } from './db-file-info.ts'
import { DbFileInfoAttribute, DbFileInfoSourceType } from './file-kinds.ts'

const { networkImage, importAlbum, videoThumbnail, livePhoto } = DbFileInfoSourceType

/** The phone's photo library has this photo no longer. */
export class EventDbFileInfoDeleted {
  readonly file: DbFileInfo

  constructor(file: DbFileInfo) {
    this.file = file
  }
}

/** The photo in the phone's library that the file came from. */
export async function getAssetEntity(info: DbFileInfo): Promise<PhotoAsset | undefined> {
  if (info.sourceType === networkImage) return assetOfAddress(info)
  if (!info.photoId) return undefined
  const asset = await photoLibrary.asset(info.photoId)
  if (!asset && info.sourceType === importAlbum) await noteDeletion(info)
  return asset
}

/** Without a size the whole photo. */
export async function pictureOfAsset(info: DbFileInfo, pixels?: number) {
  const asset = await getAssetEntity(info)
  if (!asset) return undefined
  return pixels ? photoLibrary.thumbnail(asset.id, { width: pixels, height: pixels }) : photoLibrary.original(asset.id)
}

/** An address knows the number of its companion, whose record knows the photo. */
async function assetOfAddress(info: DbFileInfo) {
  const sourceType = info.isVideo() ? videoThumbnail : livePhoto
  if (!info.uniqueNumber || !info.isPlayVideo()) return undefined
  const companion = await dbFileInfos.where({ uniqueNumber: info.uniqueNumber, sourceType }).first()
  return companion && getAssetEntity(companion)
}

async function noteDeletion(info: DbFileInfo) {
  if (info.isAssetEntityDeleted() || !(await photoLibrary.isOpen())) return
  info.setAttr(DbFileInfoAttribute.isAssetEntityDeleted, true)
  await info.save({ isSync: false })
  eventBus.fire(new EventDbFileInfoDeleted(info))
}
