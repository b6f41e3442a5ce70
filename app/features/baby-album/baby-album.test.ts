/*
 * Runs the album against a real local store: importing, reading months and cards, recognising
 * photos, and resuming after an interruption. Each test starts with a freshly opened store and a
 * logged-in user. Just the phone's photo library and, in the last test, the progress display are
 * replaced, so imports pass through the same rows and tags that the readers use afterwards.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { writeJson } from '#app/base/json.ts'
import { setLoginUserId } from '#app/base/login.ts'
import { DbAppsCalendar } from '#app/data/calendar/db-apps-calendar.ts'
import { DbCalendarUserIndex } from '#app/data/calendar/db-calendar-user-index.ts'
import { inCalendar } from '#app/data/file/calendar-files.ts'
import { DbFileInfo, dbFileInfos } from '#app/data/file/db-file-info.ts'
import { make } from '#app/kit/controller.ts'
import * as progress from '#app/kit/feedback/progress.ts'
import { photoLibrary, type PhotoAsset } from '#app/platform/photo-library.ts'
import { draftNamed } from '#app/store/db-drafts.ts'
import { openLocalStore } from '#app/store/local-store.ts'
import { openMirrors } from '#app/store/mirror.ts'
import { saveAll } from '#app/store/row.ts'
import { albumOf, isInAlbum } from './album-files.ts'
import { readOverview } from './album-overview.ts'
import { readYears } from './album-years.ts'
import { CloudPhotoController } from './cloud-photo-controller.ts'
import { importPhotos } from './import-photos.ts'

const brother = DbAppsCalendar.of({ uuid: 1, remoteId: 10 })
const sister = DbAppsCalendar.of({ uuid: 2, remoteId: 20 })

/**
 * The time is noon without a zone, so it is local time and the day and month hold wherever the
 * tests run.
 */
const photo = (id: string, time: string) =>
  ({ id, type: 1, subtype: 0, title: `${id}.jpg`, duration: 0, createDateSecond: Date.parse(`${time}T12:00`) / 1000 }) as PhotoAsset

beforeEach(async () => {
  vi.stubGlobal('location', new URL('http://here'))
  setLoginUserId(88)
  await openLocalStore()
  await openMirrors()
  // The id lost stands for a photo that the library lists but can't hand over; for other ids the
  // file's content is the id itself.
  vi.spyOn(photoLibrary, 'original').mockImplementation(async (id) => (id === 'lost' ? undefined : new File([id], `${id}.jpg`)))
})

/**
 * Shortens a year to its name and, for each month, its number, the cover's photoId and the count
 * of images.
 */
const monthsOf = async (calendar: DbAppsCalendar) =>
  (await readYears(calendar)).map(({ name, months }) => [name, ...months.map(({ month, cover, images }) => [month, cover.photoId, images])])

test("photos that others show already come into this child's album, too; one that can't be read costs only itself", async () => {
  const [swim, cake] = [photo('swim', '2024-03-05'), photo('cake', '2025-03-01')]
  await importPhotos([swim], sister)
  // The record shows cake before the album does. Its source isn't the album, so it must not keep
  // the import from making a file of its own.
  await new DbFileInfo('record', { ...inCalendar(brother), fileType: 'image', photoId: 'cake' }).save()
  const failures = await importPhotos([swim, photo('lost', '2024-03-06'), cake], brother)
  expect(failures.map(({ message }) => message)).toEqual(['照片已被删除或只在云端，没有添加'])
  // Four rows in all: the sister's swim, the record's cake, and the brother's own swim and cake.
  expect([await albumOf(brother).count(), await albumOf(sister).count(), await dbFileInfos.where().count()]).toEqual([2, 1, 4])
  expect(await monthsOf(brother)).toEqual([['2024年', [3, 'swim', 1]], ['2025年', [3, 'cake', 1]]])
})

test('a month shows what came last, and what the server counts to it', async () => {
  await importPhotos([photo('a', '2024-03-05'), photo('b', '2024-03-01'), photo('c', '2024-12-24')], brother)
  // Both rows lie in March and outside the album, so their keywords alone decide whether the month
  // counts them.
  const besides = { ...inCalendar(brother), fileType: 'image', createDateTime: '2024-03-09 00:00:00.000000' } as const
  await new DbFileInfo('record', { ...besides, photoId: 'd', keywords: ['2024年3月'] }).save()
  await new DbFileInfo('record', { ...besides, photoId: 'e', keywords: ['2024年会.jpg'] }).save()
  // March counts a, b and d, and shows d because it was saved last, not because of its date. The
  // keyword of e merely begins like the year, so e is left out.
  expect(await monthsOf(brother)).toEqual([['2024年', [12, 'c', 1], [3, 'd', 3]]])
  const texts = (await readOverview(brother)).map(({ text }) => text)
  // The cards count the album's own a, b and c, not d. The tag made for the year is of another
  // type and doesn't appear among the photo tags.
  expect(texts).toEqual(['共 3 张照片 共 0 视频', '共 3 个照片', '共 0 个视频', '共 0 个标签'])
})

test('a photo can be chosen once for an album, and again when it was deleted there', async () => {
  const swim = photo('swim', '2024-03-05')
  await importPhotos([swim], brother)
  // The same id with another title stands for a different photo on another phone.
  const ofOtherPhone = { ...swim, title: 'x.jpg' }
  const known = () => Promise.all([isInAlbum(brother, swim), isInAlbum(sister, swim), isInAlbum(brother, ofOtherPhone)])
  expect(await known()).toEqual([true, false, false])
  const file = await albumOf(brother).first()
  // Deleting marks the row and keeps it; the album's query passes over marked rows, so the photo
  // can be chosen again.
  await Object.assign(file!, { isDelete: true }).save()
  expect(await known()).toEqual([false, false, false])
})

test('photos on their way into the album arrive there once, though the app ended meanwhile', async () => {
  const chosen = [photo('a', '2024-03-05'), photo('b', '2024-03-06')]
  // The first photo is in already while the draft still names both, as when the app ends between
  // the two.
  await importPhotos(chosen.slice(0, 1), brother)
  // The name must be the one the controller builds from the calendar's uuid, here 1.
  await draftNamed('album 1').keep(writeJson(chosen))
  vi.spyOn(progress, 'atWork').mockImplementation((work) => work())
  const current = DbCalendarUserIndex.of({ calendarUuid: 1, userId: 88 })
  await saveAll([brother, current])
  const page = make(CloudPhotoController, { arguments: { current } })
  // The import empties its list when it is through, and the draft follows; an empty draft
  // therefore means that the work is done.
  await vi.waitFor(() => expect(draftNamed('album 1').value).toBe(''))
  expect((await albumOf(brother).find()).map(({ photoId }) => photoId)).toEqual(['a', 'b'])
  page.close()
})
