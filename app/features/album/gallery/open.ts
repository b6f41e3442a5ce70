import type { BaseController } from '#app/kit/controller.ts'
import { definePage } from '#app/kit/navigation/page.ts'
import { push } from '#app/kit/navigation/stack.ts'

/** The phone's photos, sorted by occasion. */
export async function showAutoGalleryView(prevController: BaseController) {
  const { AutoGalleryController } = await import('./auto-gallery-controller.ts')
  const page = definePage({ name: 'album', controller: AutoGalleryController, view: () => import('./AutoGalleryView.vue') })
  return push(page, { prevController })
}
