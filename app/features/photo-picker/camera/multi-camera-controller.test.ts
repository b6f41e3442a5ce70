import { expect, test } from 'vitest'
import type { LiveCamera } from '#app/platform/live-camera.ts'
import { MultiCameraController } from './multi-camera-controller.ts'

test('however fast the shutter is pressed, there are no more photos than wanted', async () => {
  const camera = new MultiCameraController()
  camera.arguments = { argv: { maxCount: 1 } }
  camera.live = { takePicture: async () => new Blob() } as unknown as LiveCamera
  await Promise.all([camera.takePicture(), camera.takePicture()])
  expect(camera.photos).toHaveLength(1)
})
