import { DbFileInfo, dbFileInfos } from './db-file-info.ts'
import { DbFileInfoAttribute as Key } from './file-kinds.ts'

/** The thumbnail of a film or the film of a live photo, if this phone has its record. */
export async function findCompanion(info: DbFileInfo): Promise<DbFileInfo | undefined> {
  const film = info.isLivePhoto() ? info.getLivePhotoVideoUniqueNumber() : undefined
  const uniqueNumber = info.isVideo() ? info.getVideoThumbnailUniqueNumber() : film
  return uniqueNumber ? dbFileInfos.where({ uniqueNumber, userId: info.userId, isDelete: false }).first() : undefined
}

/** The film's address names the thumbnail, so it is made anew once both have their numbers. */
export function linkThumbnail(film: DbFileInfo, thumbnail: DbFileInfo) {
  film.setAttr(Key.videoThumbnailUrl, thumbnail.getNetworkUri({ forceGenerate: true }))
  film.setAttr(Key.videoThumbnailUuid, thumbnail.setUuid())
  film.setAttr(Key.videoThumbnailUniqueNumber, thumbnail.getUniqueNumber())
  thumbnail.setAttr(Key.videoUuid, film.setUuid())
  film.getNetworkUri({ forceGenerate: true })
}

/** The photo's address names the film. */
export function linkLivePhoto(photo: DbFileInfo, film: DbFileInfo) {
  photo.setLivePhoto()
  photo.setAttr(Key.livePhotoVideoUrl, film.getNetworkUri({ forceGenerate: true }))
  photo.setAttr(Key.livePhotoUuid, film.setUuid())
  photo.setAttr(Key.livePhotoVideoUniqueNumber, film.getUniqueNumber())
  film.setAttr(Key.livePhotoUuid, photo.setUuid())
  photo.getNetworkUri({ forceGenerate: true })
}
