import { beforeEach, expect, test, vi } from 'vitest'
import { setLoginUserId } from '#app/base/login.ts'
import { files, folders } from '#app/platform/files.ts'
import { openLocalStore } from '#app/store/local-store.ts'
import { QNAssetEntity } from './asset-entity.ts'
import { DbFileInfo, dbFileInfos } from './db-file-info.ts'
import {
  getLivePhotoVideoUrl,
  getNimbraUriAudioFormatDuration,
  getOriginalSize,
  isNimbraFile,
  readReference,
  toNetworkAddress,
} from './file-reference.ts'
import { getFileSize, getNameFromExtension } from './file-texts.ts'
import { fromUrl } from './from-url.ts'

/**
 * The number is fixed because the constructor would otherwise draw one, and the addresses expected
 * below couldn't be written out.
 */
const photo = (values: Partial<DbFileInfo> = {}) =>
  new DbFileInfo('photo', {
    uniqueNumber: 57,
    fileExt: 'jpg',
    fileType: 'image',
    createdAt: '2024-05-31 23:30:00.000000',
    ...values,
  })

const asset = Object.assign(new QNAssetEntity(), { id: 'a', width: 1920, height: 1080 })

beforeEach(async () => {
  vi.stubGlobal('location', new URL('http://here'))
  setLoginUserId(88)
  await openLocalStore()
})

test('an address says what pages must know before they load the file', () => {
  const file = photo({ fileSize: 51200 })
  expect(file.getNetworkUri()).toBe('http://here/upload/photo/MjAyNC0wNQ==/88-57.jpg?d=1&file_size=51200')
  file.setAttrObj(asset)
  file.setLivePhoto()
  file.setAttr('livePhotoVideoUniqueNumber', 58)
  // An address stays as it was first made, so size and companion get into it only when it is
  // renewed.
  const address = file.getNetworkUri({ forceGenerate: true })
  expect(getOriginalSize(address)).toEqual({ width: 1920, height: 1080 })
  // Built from the address alone: its month and user, with the companion's number 58 in place of
  // 57.
  expect(getLivePhotoVideoUrl(address)).toBe('http://here/upload/livePhoto/MjAyNC0wNQ==/88-58.mov')
  // 3725000 ms are 3725 s, or 62 minutes and 5 seconds; the minutes don't roll over into hours.
  expect(getNimbraUriAudioFormatDuration('https://x/upload/7-1.m4a?duration=3725000')).toBe('62:05')
})

test('a file is found by its address, in whatever form and from whichever host it was noted', async () => {
  const address = photo().getNetworkUri()
  await files.write(`${folders.photo}/88-57.jpg`, new Uint8Array(3))
  // The host changes after the address was made, so the address still names the old one.
  vi.stubGlobal('location', new URL('https://moved.example'))
  // The encoded form has no "://", which is the sign for it to be decoded before it is read.
  for (const reference of [address, encodeURIComponent(address)]) {
    expect(isNimbraFile(reference)).toBe(true)
    expect(toNetworkAddress(reference)).toBe('https://moved.example/upload/photo/MjAyNC0wNQ==/88-57.jpg?d=1')
  }
  expect(toNetworkAddress('http://here/mstatic/avatar/1.png')).toBe('https://moved.example/mstatic/avatar/1.png')
  // The file still lies in the folder, but the address names user 88, and a local copy counts just
  // for the user logged in.
  setLoginUserId(89)
  expect(isNimbraFile(address)).toBe(false)
})

test('an entry finds the record of its file, or gets one that stands for it', async () => {
  const file = photo()
  await file.save()
  expect(await fromUrl(file.getNetworkUri())).toBe(file)
  // No record has user 9 and number 1, so a new one is built from the address; localId 0 shows
  // that it wasn't saved.
  const networkUri = 'http://here/upload/note/x/9-1.mp4?video=3'
  expect(await fromUrl(networkUri)).toMatchObject({ sourceType: 'networkImage', fileType: 'video', networkUri, localId: 0 })
})

// 1023 is the last size told in bytes. The ending is compared in lower case, so "JPG" is found,
// while "zip" is in no group.
test.each([
  [{ fileSize: 1023, fileExt: 'JPG' }, '1023 bytes', '图像'],
  [{ fileSize: 1536, fileExt: 'zip' }, '1.50 KB', '未知'],
])('%j is told as %s, %s', (file, size, name) => {
  expect([getFileSize(file), getNameFromExtension(file)]).toEqual([size, name])
})

test.each(['../x', 'j/pg', '', 'jp g'])('the extension "%s" never becomes a path', (fileExt) => {
  expect(() => photo({ fileExt }).getLocalPath()).toThrow()
  expect(readReference(`http://here/upload/photo/88-57.${fileExt}`)).toBeUndefined()
})

test('a record comes back from the wire as it was sent', async () => {
  const sent = photo({ location: '30.5,120.25', keywords: ['海'], millisecondsAudio: 9, attr: '{"isScreenshot":true}' })
  await sent.save()
  const received = DbFileInfo.fromJson(JSON.parse(JSON.stringify({ ...sent.toJson(), local_id: null })))
  expect(received.toJson()).toEqual({ ...sent.toJson(), local_id: null })
  // The attribute was set just in the JSON of attr; the search finds it through words, which is
  // derived from that.
  expect(await dbFileInfos.where(({ words }) => words.has('isScreenshot')).first()).toBe(sent)
  expect(DbFileInfo.fromJson({ ...sent.toJson(), location: { lat: 0, lng: 0 } }).location).toBeUndefined()
})

// The last address has a companion number that can't be read. It becomes 0 and still replaces the
// number drawn by the constructor.
test.each([
  ['http://here/upload/note/x/8-1.MP4?d=1&video=123', 'video', 123, false],
  ['http://here/upload/photo/x/8-1.jpg?live_photo_video=77', 'image', 77, true],
  ['http://here/upload/photo/x/8-1.mov?video=abc', 'video', 0, false],
])('%s alone tells what it is', (networkUri, fileType, uniqueNumber, isLive) => {
  const file = new DbFileInfo('networkImage', { networkUri })
  expect(file).toMatchObject({ fileType, uniqueNumber })
  expect(file.isLivePhoto()).toBe(isLive)
})
