import { expect, test, vi } from 'vitest'
import { setLoginUserId } from '#app/base/login.ts'
import { make } from '#app/kit/controller.ts'
import { camera } from '#app/platform/camera.ts'
import type { LiveCamera } from '#app/platform/live-camera.ts'
import { permissions } from '#app/platform/permissions.ts'
import { openLocalStore } from '#app/store/local-store.ts'
import { openMirrors } from '#app/store/mirror.ts'
import { leftShots } from './kept-shots.ts'
import { MultiCameraController } from './multi-camera-controller.ts'
import { pickMultiCamera } from './pick-multi-camera.ts'

test('however fast the shutter is pressed, there are no more photos than wanted, and the end of the app takes none', async () => {
  setLoginUserId(5)
  await openLocalStore()
  await openMirrors()
  permissions.standIn.set({ known: { camera: 'granted' } })
  // With no camera listed `onInit` opens none, so the `live` set by hand below isn't replaced.
  vi.spyOn(camera, 'list').mockResolvedValue([])
  const openCamera = () => make(MultiCameraController, { arguments: { argv: { maxCount: 1 } } })
  const first = openCamera()
  first.live = { takePicture: async () => new Blob(['a beach']), close() {} } as unknown as LiveCamera
  // The second call starts while the first still waits for its picture, so `isTaking` turns it
  // away.
  await Promise.all([first.takePicture(), first.takePicture()])
  expect(first.photos).toHaveLength(1)
  // `takePicture` doesn't wait until the shot is written, hence the polling.
  await vi.waitFor(async () => expect(await leftShots()).toHaveLength(1))
  first.close()

  // Without access to photos or storage `pickMultiCamera` ends before it opens the page, and the
  // kept shot stays.
  permissions.standIn.set({ known: { photos: 'denied', storage: 'denied', camera: 'granted' } })
  expect(await pickMultiCamera(undefined, 'record')).toBeUndefined()
  const again = openCamera()
  // 7 is the length of `a beach` in bytes.
  await vi.waitFor(() => expect(again.photos.map(({ name, size }) => [name, size])).toEqual([[first.photos[0]!.name, 7]]))
  await again.remove(again.photos[0]!)
  expect(await leftShots()).toEqual([])
  again.close()
})

test('however fast one changes the camera, none stays on when the page closes', async () => {
  setLoginUserId(5)
  await openLocalStore()
  await openMirrors()
  permissions.standIn.set({ known: { camera: 'granted' } })
  vi.spyOn(camera, 'list').mockResolvedValue(['back', 'front'])
  const on: string[] = []
  vi.spyOn(camera, 'open').mockImplementation(async (id) => {
    on.push(id)
    return { close: () => on.splice(on.indexOf(id), 1) } as unknown as LiveCamera
  })
  const page = make(MultiCameraController, { arguments: { argv: { maxCount: 1 } } })
  await vi.waitFor(() => expect(page.live).toBeDefined())
  // The first call clears `live` before it waits, so the second returns at once: one switch, from
  // back to front.
  await Promise.all([page.switchCamera(), page.switchCamera()])
  expect(on).toEqual(['front'])
  page.close()
  expect(on).toEqual([])
})
