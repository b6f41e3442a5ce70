/*
 * Maps the album's route to its page. Controller and view are imported on demand, so registering
 * the route loads neither.
 */
import { definePage } from '#app/kit/navigation/page.ts'
import type { NamedPages } from '#app/kit/navigation/routes.ts'

export const pages: NamedPages = {
  '/home/babyHome/cloudPhoto': async () => {
    const { CloudPhotoController } = await import('./cloud-photo-controller.ts')
    return definePage({
      name: '/home/babyHome/cloudPhoto',
      controller: CloudPhotoController,
      view: () => import('./CloudPhotoView.vue'),
    })
  },
}
