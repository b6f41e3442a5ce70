/*
 * Copies a photo library entry into a file record, partly as attributes and partly as fields, by
 * way of a `QNAssetEntity`. Nothing is saved here.
 */
import type { PhotoAsset } from '#app/platform/photo-asset.ts'
import { QNAssetEntity } from './asset-entity.ts'
import type { DbFileInfo } from './db-file-info.ts'
import { DbFileInfoAttribute, DbFileInfoFileType } from './file-kinds.ts'

const { image, video, audio, other } = DbFileInfoFileType
/**
 * The asset's type number is the position: 2 gives video, and a number past the end falls back to
 * `other`.
 */
const fileTypes = [other, image, video, audio]

/** What the library says of the photo, without its file. */
export function noteAsset(info: DbFileInfo, asset: PhotoAsset) {
  const mirror = QNAssetEntity.formAssetEntity(asset)
  const { title, duration } = asset
  info.setUuid()
  info.setAttrObj(mirror)
  info.setAttr(DbFileInfoAttribute.importPhotoSubType, title)
  if (mirror.isLivePhoto()) info.setLivePhoto()
  if (mirror.isScreenshot()) info.setScreenshot()
  info.fileType = fileTypes[asset.type] ?? other
  info.createDateTime = mirror.createDateTime
  info.photoId = asset.id
  info.fileName = title
  // The set keeps the title from being listed twice when a record is noted again.
  info.keywords = [...new Set([...info.keywords, title])]
  info.millisecondsAudio = duration * 1000
  info.location = mirror.getPoint()?.toString()
}
