/*
 * Maps the path of the data management page to a loader that imports `StorageController` and the
 * view only on demand.
 */
import { definePage } from '#app/kit/navigation/page.ts'
import type { NamedPages } from '#app/kit/navigation/routes.ts'

export const pages: NamedPages = {
  '/home/profile/data-management': async () => {
    const { StorageController } = await import('./storage-controller.ts')
    return definePage({
      name: '/home/profile/data-management',
      controller: StorageController,
      view: () => import('./DataManagementView.vue'),
    })
  },
}
