import { getUserId } from '#app/base/login.ts'
import { dayFrom, partsOf } from '#app/base/time.ts'
import type { PhotoAsset } from '#app/platform/photo-asset.ts'
import { StorageMode } from '#app/data/record/storage-mode.ts'
import { not } from '#app/store/condition.ts'
import { defineProcedure } from '#app/store/procedure.ts'
import { DbFileInfo, dbFileInfos } from './db-file-info.ts'
import { DbFileInfoAttribute, DbFileInfoSourceType } from './file-kinds.ts'
import { noteAsset } from './note-asset.ts'

const { importAlbum } = DbFileInfoSourceType
const { isAssetEntityDeleted } = DbFileInfoAttribute

/** A photo that the library has no longer keeps its row: its note is there again when the photo is. */
const indexed = (userId: number) => dbFileInfos.where({ userId, sourceType: importAlbum, isDelete: false })

/** The user's photos as the phone's library has them, each once. They never leave the phone. */
export const albumPhotos = (userId = getUserId()) =>
  indexed(userId).where(({ words }) => not(words.has(isAssetEntityDeleted)))

/** The newest first. It goes from year to year: how many photos there are doesn't matter. */
export const yearsWithPhotos = defineProcedure('yearsWithPhotos', (tx, userId: number) => {
  const years: number[] = []
  for (let end: string | undefined = '9999-12-31'; end; ) {
    const older = albumPhotos(userId).where(({ createDateTime }) => createDateTime.between('0', end))
    const [newest] = tx.pick(older.sort('-createDateTime').limit(1), 'createDateTime')
    if (newest) years.push(partsOf(newest.createDateTime!).year)
    end = newest && dayFrom(years.at(-1)!)
  }
  return years
})

interface Found {
  userId: number
  deviceId: number
  assets: readonly PhotoAsset[]
}

/** Takes in what the index doesn't have yet. */
export const indexPhotos = defineProcedure('indexPhotos', (tx, { userId, deviceId, assets }: Found) => {
  const ids = assets.map(({ id }) => id)
  const known = tx.pick(albumPhotos(userId).where(({ photoId }) => photoId.isIn(ids)), 'photoId')
  const knownIds = new Set(known.map(({ photoId }) => photoId))
  for (const asset of assets.filter(({ id }) => !knownIds.has(id))) {
    const values = { userId, deviceId, isSync: true, isPermanentSync: true, storageMode: StorageMode.local }
    const info = tx.first(indexed(userId).where({ photoId: asset.id })) ?? new DbFileInfo(importAlbum, values)
    info.removeAttr(isAssetEntityDeleted)
    noteAsset(info, asset)
    tx.put(info)
  }
})

/** The local ids of photos that the index has and the library doesn't. */
export const missingPhotos = defineProcedure('missingPhotos', (tx, { userId, present }: { userId: number; present: readonly string[] }) => {
  const ids = new Set<string | undefined>(present)
  return tx
    .pick(albumPhotos(userId), 'localId', 'photoId')
    .filter(({ photoId }) => !ids.has(photoId))
    .map(({ localId }) => localId)
})
