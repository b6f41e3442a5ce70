import { requestPhotoAndLocationPermission } from '#app/features/agreements/index.ts'
import { definePage } from '#app/kit/navigation/page.ts'
import { open } from '#app/kit/navigation/stack.ts'
import { photoLibrary, type PhotoAsset } from '#app/platform/photo-library.ts'
import { PhotoPickerController } from './photo-picker-controller.ts'
import type { PickOptions } from './pick-options.ts'

const pickerPage = definePage({
  name: 'photo-picker',
  controller: PhotoPickerController,
  view: () => import('./PhotoPickerView.vue'),
})

/**
 * Lets the user choose from the phone's library; answers in the order of choosing, or nothing when he goes back. Who has
 * let the app see no photo yet is asked first.
 */
export async function pickTessalyAssets(options: PickOptions) {
  if (!(await photoLibrary.count())) await requestPhotoAndLocationPermission({ showDialog: true })
  const { result } = open(pickerPage, { argv: options }, { motion: 'rise' })
  return result as Promise<readonly PhotoAsset[] | undefined>
}
