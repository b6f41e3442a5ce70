/*
 * Checks that publishing makes one record with copies of the album's photos, and that a failed
 * attempt leaves no copies behind. The phone's library is replaced by spies: the asset called gone
 * isn't found, and the others are live photos with an original and a video. Each test publishes
 * the same photos more than once, so what one attempt leaves is where the next begins.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { setLoginUserId } from '#app/base/login.ts'
import { DbApps } from '#app/data/apps/db-apps.ts'
import { DbAppsCalendar } from '#app/data/calendar/db-apps-calendar.ts'
import { albumPhotos, indexPhotos } from '#app/data/file/album-photos.ts'
import { DbFileInfo, dbFileInfos } from '#app/data/file/db-file-info.ts'
import { loadFile, isExist } from '#app/data/file/local-copy.ts'
import { DbMenstruation, dbMenstruations } from '#app/data/menstruation/db-menstruation.ts'
import { permissions } from '#app/platform/permissions.ts'
import { livePhoto, photoLibrary, type PhotoAsset } from '#app/platform/photo-library.ts'
import { openLocalStore } from '#app/store/local-store.ts'
import { openMirrors } from '#app/store/mirror.ts'
import { publishPhotos } from './publish-photos.ts'

vi.mock('#app/platform/media-duration.ts', () => ({ mediaDuration: async () => 1500 }))

const asset = (id: string) =>
  ({ id, type: 1, subtype: livePhoto, title: `IMG_${id}.JPG`, duration: 0, createDateSecond: 1_700_000_000 }) as PhotoAsset

/** All that isn't only in the album. */
const copies = () => dbFileInfos.where({ isDelete: false }, ({ sourceType }) => sourceType.isNot('importAlbum')).find()

beforeEach(async () => {
  vi.stubGlobal('location', new URL('http://here'))
  setLoginUserId(88)
  await openLocalStore()
  await openMirrors()
  await DbApps.of({ id: 85, formName: 'voice_record' }).save()
  permissions.standIn.set({ known: { photos: 'granted' } })
  vi.spyOn(photoLibrary, 'asset').mockImplementation(async (id) => (id === 'gone' ? undefined : asset(id)))
  vi.spyOn(photoLibrary, 'original').mockImplementation(async () => new File(['a'], 'a.JPG'))
  vi.spyOn(photoLibrary, 'motionVideo').mockImplementation(async () => new File(['b'], 'b.MOV'))
})

test('a record that was not stored leaves nothing that could go up; photos that are gone are counted', async () => {
  const calendar = DbAppsCalendar.of({ uuid: 5 })
  await indexPhotos({ userId: 88, deviceId: 1, assets: ['1', 'gone'].map(asset) })
  const shot = new DbFileInfo('record')
  await loadFile(shot, new File(['c'], 'c.jpg'))
  shot.isFromCamera = true
  const photos = [...(await albumPhotos().find()), shot]

  // Fails one save only, so the last attempt below can store its record.
  vi.spyOn(DbMenstruation.prototype, 'save').mockRejectedValueOnce(new Error('disk full'))
  await expect(publishPhotos(photos, '海边', calendar)).rejects.toThrow()
  // The copies are gone again, but the shot's own file must stay for the next attempt.
  expect([await copies(), isExist(shot)]).toEqual([[], true])

  permissions.standIn.set({ known: { photos: 'permanentlyDenied' } })
  // A refusal has to stop the attempt; taken for missing photos, it would let a record without
  // them through.
  await expect(publishPhotos(photos, '海边', calendar)).rejects.toThrow('没有相册权限')
  permissions.standIn.set({ known: { photos: 'granted' } })
  // The 1 counts the photo that is gone; the other album photo and the shot are published.
  expect(await publishPhotos(photos, '海边', calendar)).toBe(1)
  const [record] = await dbMenstruations.where().find()
  const sent = (await copies()).filter(({ isPermanentSync }) => !isPermanentSync)
  expect(record!.voiceRecordContext).toMatchObject({ say: '海边', images: [expect.stringContaining('live_photo_video='), shot.networkUri] })
  // Each address in the record must belong to a row still to be sent, and the other way round.
  // Sorting leaves the order out of it.
  expect(sent.map(({ networkUri }) => networkUri).toSorted()).toEqual(record!.voiceRecordContext.images.toSorted())
})

test('when the app ends while photos are copied, the next attempt goes on with the copies', async () => {
  await indexPhotos({ userId: 88, deviceId: 1, assets: ['1', '2'].map(asset) })
  const photos = await albumPhotos().find()
  // The first original arrives and the second never does, which holds the attempt midway as if the
  // app had ended there. Later calls get the file from beforeEach again.
  vi.mocked(photoLibrary.original)
    .mockResolvedValueOnce(new File(['a'], 'a.JPG'))
    .mockReturnValueOnce(new Promise(() => {}))
  // Not awaited, as it never finishes.
  void publishPhotos(photos, '', new DbAppsCalendar())
  await vi.waitFor(async () => expect(await copies()).toHaveLength(2))
  await publishPhotos(photos, '', new DbAppsCalendar())
  const { record, livePhoto } = Object.groupBy(await copies(), ({ sourceType }) => sourceType)
  // Two live photos make two copies and two videos. Had the second attempt begun afresh, the two
  // rows left by the first would come on top, six instead of four.
  expect([record, livePhoto]).toMatchObject([[{ isPermanentSync: false }, { isPermanentSync: false }], [{}, {}]])
})
