import { definePage } from '#app/kit/navigation/page.ts'
import { open } from '#app/kit/navigation/stack.ts'
import { permissions } from '#app/platform/permissions.ts'
import type { PhotoAsset } from '#app/platform/photo-library.ts'
import { detour } from '#app/services/photos/detour.ts'
import { PhotoPickerController } from './photo-picker-controller.ts'
import type { PickOptions } from './pick-options.ts'

const pickerPage = definePage({
  name: 'photo-picker',
  controller: PhotoPickerController,
  view: () => import('./PhotoPickerView.vue'),
})

/** Lets the user choose from the phone's library; answers in the order of choosing, or nothing when he goes back. */
export async function pickTessalyAssets(options: PickOptions) {
  await detour(() => permissions.request('photos'))
  const { result } = open(pickerPage, { argv: options }, { motion: 'rise' })
  return result as Promise<readonly PhotoAsset[] | undefined>
}
