/*
 * Ties the camera's controller to its view, which is imported on demand.
 */
import { definePage } from '#app/kit/navigation/page.ts'
import { MultiCameraController } from './multi-camera-controller.ts'

export const cameraPage = definePage({
  name: 'multi-camera',
  controller: MultiCameraController,
  view: () => import('./MultiCameraView.vue'),
})
