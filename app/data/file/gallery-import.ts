import { getUserId } from '#app/base/login.ts'
import { debugLog } from '#app/base/log.ts'
import { staysHere, type StorageMode } from '#app/data/record/storage-mode.ts'
import { photoLibrary, type PhotoAsset } from '#app/platform/photo-library.ts'
import { findCompanion, linkLivePhoto, linkThumbnail } from './companions.ts'
import { DbFileInfo, dbFileInfos } from './db-file-info.ts'
import { DbFileInfoFileType, DbFileInfoSourceType } from './file-kinds.ts'
import { isExist, loadFile, saveData } from './local-copy.ts'
import { noteAsset } from './note-asset.ts'

const { post, videoThumbnail, livePhoto, importAlbum } = DbFileInfoSourceType
const { image, video, audio } = DbFileInfoFileType

interface Importing {
  /** The upload queue leaves the files alone: somebody else sends them. */
  isPermanentSync?: boolean
}

/** Its text can be shown. */
export class PhotoIsGone extends Error {
  override readonly message = '照片已被删除或只在云端，没有添加'
}

/**
 * Makes the record a copy of the photo or film. Answers it, not saved yet, and behind it its saved companion: the
 * thumbnail of a film or the film of a live photo. Fails with a text that can be shown.
 */
export async function newDbFileInfoForAssetEntity(asset: PhotoAsset, info: DbFileInfo, { isPermanentSync = false }: Importing = {}) {
  noteAsset(info, asset)
  info.isPermanentSync = isPermanentSync
  if (!(await loadOriginal(info, asset))) throw new PhotoIsGone()
  const companion = await makeCompanion(info, asset)
  return companion ? [info, companion] : [info]
}

/** The library may show a photo that was deleted since, or that only the phone maker's cloud has. */
async function loadOriginal(info: DbFileInfo, asset: PhotoAsset) {
  const file = await photoLibrary.original(asset.id)
  if (!file?.size) return false
  const isPlayed = info.fileType === video || info.fileType === audio
  await loadFile(info, file, { isLoadAudioDuration: isPlayed && !info.millisecondsAudio })
  return true
}

/** One that the record has already is only given back its lost file. */
async function makeCompanion(info: DbFileInfo, asset: PhotoAsset) {
  const known = await findCompanion(info)
  if (known && isExist(known)) return known
  const companion = await (info.isVideo() ? makeThumbnail(info, asset, known) : makeFilm(info, asset, known))
  if (companion && !companion.isSync) await companion.save()
  return companion
}

async function makeThumbnail(film: DbFileInfo, asset: PhotoAsset, known?: DbFileInfo) {
  const still = await stillOf(asset)
  if (!still) return undefined
  const thumbnail = known ?? besides(film, videoThumbnail, { fileType: image, fileExt: 'png' })
  await saveData(thumbnail, still)
  linkThumbnail(film, thumbnail)
  return thumbnail
}

/** Not every phone can read the films that it is sent; they are kept without a still. */
async function stillOf({ id, width, height }: PhotoAsset) {
  try {
    return await photoLibrary.thumbnail(id, { width, height, type: 'image/png' })
  } catch (error) {
    debugLog('A film has no still', { error, tag: 'photos' })
    return undefined
  }
}

async function makeFilm(photo: DbFileInfo, asset: PhotoAsset, known?: DbFileInfo) {
  const file = photo.isLivePhoto() ? await photoLibrary.motionVideo(asset.id) : undefined
  if (!file) return undefined
  const film = known ?? besides(photo, livePhoto, { fileType: video })
  await loadFile(film, file, { isLoadAudioDuration: true, isForStrangers: photo.sourceType === post })
  linkLivePhoto(photo, film)
  return film
}

function besides(info: DbFileInfo, sourceType: DbFileInfoSourceType, values: Partial<DbFileInfo>) {
  const { photoId, createDateTime, userId, calendarId, calendarUuid, storageMode, location, isPermanentSync } = info
  const shared = { photoId, createDateTime, userId, calendarId, calendarUuid, storageMode, location, isPermanentSync }
  return new DbFileInfo(sourceType, { ...shared, isAlbum: true, ...values })
}

/**
 * The file that the user has of this photo and may show in an entry of this mode. If it was lost, it is here again.
 * Posts show files of their own, which tell strangers nothing.
 */
export async function dbFindFileInfoByAssetId(asset: PhotoAsset, mode: StorageMode, isForPost = false): Promise<DbFileInfo | undefined> {
  const isPrivate = staysHere(mode)
  const sameId = await dbFileInfos
    .where({ photoId: asset.id, userId: getUserId(), isDelete: false })
    .where(({ sourceType }) => sourceType.isNot(videoThumbnail), ({ sourceType }) => sourceType.isNot(livePhoto))
    .where(({ sourceType }) => sourceType.isNot(importAlbum))
    .where(({ sourceType }) => (isForPost ? sourceType.is(post) : sourceType.isNot(post)))
    .sort('-remoteId')
    .find()
  const found = sameId.find((info) => isOf(info, asset) && (isPrivate || !staysHere(info.storageMode)))
  if (found && !isExist(found)) await restore(found, asset)
  return found && (found.isSync || isExist(found)) ? found : undefined
}

/** The library of another phone may have given the same id to another photo. */
export function isOf(info: DbFileInfo, asset: PhotoAsset) {
  const { title, createDateSecond } = info.getEntity() ?? {}
  return title === asset.title && createDateSecond === asset.createDateSecond
}

async function restore(info: DbFileInfo, asset: PhotoAsset) {
  if (!(await loadOriginal(info, asset))) return
  await makeCompanion(info, asset)
  await info.save({ isSync: false })
}
