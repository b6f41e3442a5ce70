/*
 * Plays out a race in the photo picker: a refresh still waits for its photos while the user opens
 * another album. The late answer belongs to the first album and must be dropped.
 */
import { expect, test, vi } from 'vitest'
import { make } from '#app/kit/controller.ts'
import { photoLibrary, type PhotoAsset } from '#app/platform/photo-library.ts'
import { PhotoPickerController } from './photo-picker-controller.ts'

const photos = (...ids: string[]) => ids.map((id) => ({ id }) as PhotoAsset)

test('a change of the library that is still being read leaves the album that is opened meanwhile', async () => {
  const albums = ['', '海边'].map((id) => ({ id, name: id, count: 1 }))
  const slow = Promise.withResolvers<PhotoAsset[]>()
  // The first answer serves the initial load; the second, for the change, stays open until `slow`
  // is resolved.
  const read = vi.spyOn(photoLibrary, 'page').mockResolvedValueOnce(photos('cat')).mockReturnValueOnce(slow.promise)
  vi.spyOn(photoLibrary, 'albums').mockResolvedValue(albums)
  const hear = vi.spyOn(photoLibrary, 'onChange').mockReturnValue(() => {})
  const picker = make(PhotoPickerController, { arguments: { argv: { maxAssets: 4 } } })
  await vi.waitFor(() => expect(picker.isReady).toBe(true))

  const change = hear.mock.lastCall![0](2)
  await vi.waitFor(() => expect(read).toHaveBeenCalledTimes(2))
  read.mockResolvedValueOnce(photos('shell'))
  await picker.openAlbum(albums[1]!)
  // By now `album` is the second one, so `refresh` sees a different id and leaves `assets` alone.
  slow.resolve(photos('cat', 'dog'))
  await change
  expect(picker.assets).toEqual(photos('shell'))
  picker.close()
})
