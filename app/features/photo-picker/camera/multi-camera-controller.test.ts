import { expect, test, vi } from 'vitest'
import { make } from '#app/kit/controller.ts'
import type { LiveCamera } from '#app/platform/live-camera.ts'
import { MultiCameraController } from './multi-camera-controller.ts'

vi.mock('#app/platform/camera.ts', () => ({ camera: { list: async () => [] } }))

test('however fast the shutter is pressed, there are no more photos than wanted', async () => {
  const camera = make(MultiCameraController, { arguments: { argv: { maxCount: 1 } } })
  camera.live = { takePicture: async () => new Blob(), close() {} } as unknown as LiveCamera
  await Promise.all([camera.takePicture(), camera.takePicture()])
  expect(camera.photos).toHaveLength(1)
})
