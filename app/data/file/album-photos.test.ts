/*
 * Checks that indexing gives each user one row per photo, and how several photos share a note.
 * find() logs a user in, indexes the given ids and reads back that user's photos, and every test
 * opens the store anew first.
 */
import { beforeEach, expect, test } from 'vitest'
import { setLoginUserId } from '#app/base/login.ts'
import type { PhotoAsset } from '#app/platform/photo-asset.ts'
import { openLocalStore } from '#app/store/local-store.ts'
import { albumPhotos, indexPhotos } from './album-photos.ts'
import { noteOf, saveNote } from './photo-note.ts'

/**
 * Ids must be numeric: they are added to the creation time, so sorting by time gives the order of
 * the ids.
 */
const asset = (id: string): PhotoAsset => ({
  id,
  type: 1,
  subtype: 0,
  title: `IMG_${id}.JPG`,
  width: 40,
  height: 30,
  duration: 0,
  orientation: 0,
  createDateSecond: 1_700_000_000 + Number(id),
  modifiedDateSecond: 0,
  isFavorite: false,
})

async function find(photos: string[], userId = 88) {
  setLoginUserId(userId)
  await indexPhotos({ userId, deviceId: 1, assets: photos.map(asset) })
  return albumPhotos().sort('createDateTime').find()
}

beforeEach(() => openLocalStore())

test('each user has each photo once, and what he wrote about it for himself', async () => {
  const mine = await find(['1', '2'])
  await saveNote(mine, '给我自己')
  const others = await find(['1', '2'], 99)
  expect([others.length, noteOf(others)]).toEqual([2, ''])
  // Photo 1 is still found though only 2 and 3 are passed, since indexing adds and takes nothing
  // away.
  expect(await find(['2', '3'])).toEqual([...mine, expect.objectContaining({ photoId: '3' })])
})

test('photos have one note, which stays with the one that was first', async () => {
  const [a, b, c] = await find(['1', '2', '3'])
  await saveNote([b!], '沙滩')
  await saveNote([c!], '晚饭')
  expect(noteOf([a!, b!, c!])).toBe('沙滩\n晚饭')
  await saveNote([a!, b!, c!], '海边的一天')
  // The common text went to the first photo and the others' notes were emptied.
  expect([noteOf([c!, a!]), noteOf([b!, c!])]).toEqual(['海边的一天', ''])
  await saveNote([a!, b!, c!], '')
  expect(noteOf([a!, b!, c!])).toBe('')
})
