import { expect, test, vi } from 'vitest'
import { setLoginUserId } from '#app/base/login.ts'
import { getAssetEntity } from '#app/data/file/gallery-asset.ts'
import { make } from '#app/kit/controller.ts'
import { lifecycle } from '#app/platform/lifecycle.ts'
import { permissions } from '#app/platform/permissions.ts'
import { photoLibrary } from '#app/platform/photo-library.ts'
import type { StoredAsset } from '#app/platform/photos/photo-stand-in.ts'
import { openLocalStore } from '#app/store/local-store.ts'
import { openMirrors } from '#app/store/mirror.ts'
import { AutoGalleryController } from './auto-gallery-controller.ts'

const taken = (time: string) => ({ id: time, type: 1, title: 'a.jpg', duration: 0, createDateSecond: Date.parse(time) / 1000 }) as StoredAsset
const { standIn: library } = photoLibrary

test('the album opens at the latest year that has begun, keeps the chosen one, and leaves out what is deleted', async () => {
  setLoginUserId(88)
  await openLocalStore()
  await openMirrors()
  permissions.standIn.set({ known: { photos: 'granted' } })
  const times = ['2099-01-01T08:00', '2024-12-31T23:59', '2020-05-02T08:00', '2020-05-01T09:00', '2020-05-01T08:30', '2020-05-01T08:00']
  await library.put(times.map(taken))
  const album = make(AutoGalleryController)
  const shown = () => album.days.flatMap(({ rows }) => rows.map((photos) => photos.map(({ photoId }) => photoId)))
  // 2099 is still to come, so the album opens at 2024 although 2099 heads the list.
  await vi.waitFor(() => expect([album.years, album.selectedYear]).toEqual([[2099, 2024, 2020], 2024]))

  await album.selectYear(2020)
  expect(shown()).toEqual([[times[2]], times.slice(3)])
  // The three shots of 1 May form one row, newest first. Without those of 09:00 and 08:00 only
  // 08:30 is left, which is times[4].
  const [newest, , oldest] = album.days[1]!.rows[0]!
  await library.remove([newest!, oldest!].map(({ photoId }) => photoId!))
  await Promise.all([newest!, oldest!].map(getAssetEntity))
  expect(shown()).toEqual([[times[2]], [times[4]]])

  lifecycle.set('paused')
  lifecycle.set('resumed')
  await vi.waitFor(() => expect(album.isLoading).toBe(false))
  // Coming back loads the years again; 2020 is still among them, so it isn't replaced by 2024.
  expect([album.selectedYear, shown().length]).toEqual([2020, 2])
  album.close()
})
