/*
 * Checks that the index of photos recovers: a run is broken off midway, the library then loses and
 * gains photos, and the next run has to make both hold the same ids. Photos that return later must
 * be indexed again, and a note must still be there.
 */
import { expect, test } from 'vitest'
import { setLoginUserId } from '#app/base/login.ts'
import { albumPhotos } from '#app/data/file/album-photos.ts'
import { noteOf, saveNote } from '#app/data/file/photo-note.ts'
import { permissions } from '#app/platform/permissions.ts'
import { photoLibrary } from '#app/platform/photo-library.ts'
import { openLocalStore } from '#app/store/local-store.ts'
import { syncAllPhotos } from './index-library.ts'

const { standIn: library } = photoLibrary

const photos = (from: number, count: number, time: string) =>
  Array.from({ length: count }, (_, i) => ({
    id: `${from + i}`,
    key: '',
    type: 1,
    subtype: 0,
    title: `IMG_${from + i}.JPG`,
    width: 40,
    height: 30,
    duration: 0,
    orientation: 0,
    createDateSecond: Date.parse(time) / 1000 - i * 60,
    modifiedDateSecond: 0,
    isFavorite: false,
  }))

const indexed = async () => (await albumPhotos().values('photoId')).map(Number).sort((a, b) => a - b)
const present = async () => (await library.assets()).map(({ id }) => Number(id)).sort((a, b) => a - b)

/** The app ends in the middle of the page. */
async function dieAtPage(last: number) {
  const { page } = photoLibrary
  // Pages count from 0, so a last of 5 lets pages 0 to 4 through.
  photoLibrary.page = (number, ...rest) => (number === last ? Promise.reject(new Error('killed')) : page(number, ...rest))
  await expect(syncAllPhotos()).rejects.toThrow('killed')
  photoLibrary.page = page
}

test('an index that was cut off, and a library that changed since, come into step', async () => {
  setLoginUserId(88)
  await openLocalStore()
  permissions.standIn.set({ known: { photos: 'granted' } })
  await library.put(photos(1, 1000, '2026-05-01T12:00:00'))
  await dieAtPage(5)
  // Five pages of 150 were taken in before the failure, and they stay.
  expect(await albumPhotos().count()).toBe(750)

  // Photo 700 is among the 200 that are removed next, 601 to 800, so its note has to outlast its
  // absence.
  const noted = await albumPhotos().where({ photoId: '700' }).find()
  await saveNote(noted, '外婆的生日')
  const [deleted] = [await library.assets().then((all) => all.filter(({ id }) => Number(id) > 600 && Number(id) <= 800))]
  await library.remove(deleted.map(({ id }) => id))
  // Fifty are older than all the rest and one is newer, so the library changes at both ends of its
  // time.
  await library.put([...photos(2001, 50, '2025-03-01T12:00:00'), ...photos(3001, 1, '2030-01-01T00:00:00')])
  await syncAllPhotos()
  expect(await indexed()).toEqual(await present())

  await library.put(deleted)
  await syncAllPhotos()
  expect(await indexed()).toEqual(await present())
  expect(noteOf(await albumPhotos().where({ photoId: '700' }).find())).toBe('外婆的生日')
})
