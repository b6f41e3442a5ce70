import type { BaseController } from '#app/kit/controller.ts'
import { openWith } from '#app/kit/navigation/open-with.ts'
import { definePage } from '#app/kit/navigation/page.ts'
import { push } from '#app/kit/navigation/stack.ts'

/** The phone's photos, sorted by occasion. */
export const showAutoGalleryView = (prevController: BaseController) =>
  openWith(() => import('./auto-gallery-controller.ts'), ({ AutoGalleryController: controller }) =>
    push(definePage({ name: 'album', controller, view: () => import('./AutoGalleryView.vue') }), { prevController }),
  )
