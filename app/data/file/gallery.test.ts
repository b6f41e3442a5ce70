/*
 * Follows photos and films from the phone's library into records and back: taking them with their
 * companions, finding them again by the library's id, moving them between private and shared
 * entries, and deleting them. Store and file folder are used through their own modules, while the
 * photo library's answers are replaced, so a test can make it lose a photo or fail on a film.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { setLoginUserId } from '#app/base/login.ts'
import { DbAppsCalendar } from '#app/data/calendar/db-apps-calendar.ts'
import { DbCalendarEvent } from '#app/data/events/db-calendar-event.ts'
import { files } from '#app/platform/files.ts'
import { photoLibrary, type PhotoAsset } from '#app/platform/photo-library.ts'
import { openLocalStore } from '#app/store/local-store.ts'
import { saveAll } from '#app/store/row.ts'
import { cacheSet } from '#app/store/db-cache.ts'
import { followEntry, inCalendar } from './calendar-files.ts'
import { DbFileInfo, dbFileInfos } from './db-file-info.ts'
import { getLivePhotoVideoUrl, getVideoThumbnailUrl, toNimbraLocalFile } from './file-reference.ts'
import { dbFindFileInfoByAssetId, newDbFileInfoForAssetEntity } from './gallery-import.ts'
import { deleteFile, isExist } from './local-copy.ts'

vi.mock('#app/platform/media-duration.ts', () => ({ mediaDuration: async () => 1500.4 }))

/**
 * The content is the name itself, so "IMG_7.JPG" has 9 bytes; the address is checked for that size
 * below.
 */
const file = (name: string) => new File([name], name)

/**
 * Title and createDateSecond decide whether a record belongs to a photo, so variants that keep
 * both count as the same one. Type 2 makes it a film, subtype 8 a live photo.
 */
const asset = (values: Partial<PhotoAsset> = {}): PhotoAsset => ({
  id: '7',
  type: 1,
  subtype: 0,
  title: 'IMG_7.JPG',
  width: 1920,
  height: 1080,
  duration: 0,
  orientation: 0,
  createDateSecond: 1_700_000_000,
  modifiedDateSecond: 0,
  isFavorite: false,
  ...values,
})

const shared = new DbAppsCalendar()
const own = DbAppsCalendar.of({ uuid: 5, attribute: '{"StorageMode":"local"}' })

/**
 * The import saves the companion but not the main record, so that is saved here. A plain photo has
 * no companion, and the tests that read one take a film or a live photo.
 */
async function take(photo: PhotoAsset, calendar = shared) {
  const info = new DbFileInfo('record', inCalendar(calendar))
  const [, companion] = await newDbFileInfoForAssetEntity(photo, info)
  await info.save()
  return { info, companion: companion! }
}

beforeEach(async () => {
  vi.stubGlobal('location', new URL('http://here'))
  setLoginUserId(88)
  await openLocalStore()
  // Set again before each test, because some tests replace these answers with a missing photo or
  // an error.
  vi.spyOn(photoLibrary, 'original').mockImplementation(async () => file('IMG_7.JPG'))
  vi.spyOn(photoLibrary, 'motionVideo').mockImplementation(async () => file('IMG_7.MOV'))
  vi.spyOn(photoLibrary, 'thumbnail').mockImplementation(async () => new Blob(['png']))
})

test('a photo keeps its place with the latitude first, and nothing takes it for another of the same id', async () => {
  const { info } = await take(asset({ latitude: 39.9, longitude: 116 }))
  expect(info).toMatchObject({ location: '39.9,116.0', fileExt: 'JPG', photoId: '7' })
  expect(info.networkUri).toContain('original_size=1920x1080&file_size=9')
  // With the local file gone, the search has to fetch the original from the library again before
  // it answers the record.
  await files.remove(info.getLocalPath())
  expect(await dbFindFileInfoByAssetId(asset(), 'local')).toBe(info)
  expect(isExist(info)).toBe(true)
  expect(await dbFindFileInfoByAssetId(asset({ title: 'other.jpg' }), 'local')).toBeUndefined()
})

test('a photo that the library only lists is not taken, but one that is on the server needs no copy', async () => {
  const { info } = await take(asset())
  await files.remove(info.getLocalPath())
  // The library still lists the photo but has no content for it. Taking it fails, and the earlier
  // record can't get its lost file back.
  vi.mocked(photoLibrary.original).mockResolvedValue(undefined)
  await expect(take(asset())).rejects.toThrow('没有添加')
  expect(await dbFindFileInfoByAssetId(asset(), 'cloud')).toBeUndefined()
  // Once the record counts as synced, it is answered even without a local file.
  await Object.assign(info, { isSync: true }).save({ isSync: false })
  expect(await dbFindFileInfoByAssetId(asset(), 'cloud')).toBe(info)
})

test('a film that this phone cannot read is taken without its picture', async () => {
  // The error is caught while the still is made, so the film is kept and just the companion is
  // missing.
  vi.mocked(photoLibrary.thumbnail).mockRejectedValue(new Error('The source image could not be decoded.'))
  const { info, companion } = await take(asset({ type: 2 }))
  expect([isExist(info), companion]).toEqual([true, undefined])
})

test('a private film is not shown where others would see it, until it is published there with its picture', async () => {
  const { info } = await take(asset({ type: 2, duration: 3 }), own)
  // The record does match the photo, but its private mode rules it out for an entry in the cloud.
  expect(await dbFindFileInfoByAssetId(asset({ type: 2 }), 'cloud')).toBeUndefined()
  const followers = await followEntry([info.getNetworkUri()], 'cloud')
  expect(followers.map(({ storageMode, sourceType }) => [storageMode, sourceType])).toEqual([['cloud', 'record'], ['cloud', 'videoThumbnail']])
  await saveAll(followers)
  // The duration differs from that of the film taken above, which doesn't matter to the match.
  expect(await dbFindFileInfoByAssetId(asset({ type: 2 }), 'cloud')).toBe(info)
})

test('a photo that a memo takes to the cloud goes there, also when a private record shows it, too', async () => {
  const { info } = await take(asset())
  // The address stands inside the JSON text of the memo's remark, and that is enough to keep the
  // photo from following the private entry.
  const remark = JSON.stringify([{ insert: { image: info.getNetworkUri() } }])
  await DbCalendarEvent.of({ eventType: ['notes'], remark }).save()
  expect(await followEntry([info.getNetworkUri()], 'local')).toEqual([])
})

test.each([
  ['film', { type: 2, duration: 3 }, getVideoThumbnailUrl, 'videoUuid', 'png'],
  ['live photo', { subtype: 8 }, getLivePhotoVideoUrl, 'livePhotoUuid', 'MOV'],
])('the address of a %s leads to its companion', async (_, values, urlOf, key, fileExt) => {
  const { info, companion } = await take(asset(values))
  // The address ends in ".mov" and the record says "MOV"; the paths agree because a local path has
  // its extension in lower case.
  expect(toNimbraLocalFile(urlOf(info.getNetworkUri())!)).toBe(companion.getLocalPath())
  expect(companion).toMatchObject({ fileExt, photoId: '7' })
  expect(companion.getAttr(key)).toBe(info.uuid)
  // A second import of the same record must find the companion it has, so the count stays at two.
  await newDbFileInfoForAssetEntity(asset(values), info)
  expect(await dbFileInfos.where().count()).toBe(2)
})

test('a photo taken out of one entry stays for the other', async () => {
  const { info } = await take(asset())
  // Nothing but this draft names the photo. While it does, deleting leaves the file in place; once
  // the draft is empty, the file goes and the record is marked as deleted.
  await cacheSet('draft', { images: [info.getNetworkUri()] })
  await deleteFile(info)
  expect(isExist(info)).toBe(true)
  await cacheSet('draft', {})
  await deleteFile(info)
  expect([isExist(info), info.isDelete]).toEqual([false, true])
})
