/*
 * Maps the quick record's route to its page; controller and view are imported when the route is
 * opened, not at start.
 */
import { definePage } from '#app/kit/navigation/page.ts'
import type { NamedPages } from '#app/kit/navigation/routes.ts'

export const pages: NamedPages = {
  '/create-record': async () => {
    const { CreateRecordController } = await import('./quick/create-record-controller.ts')
    return definePage({
      name: '/create-record',
      controller: CreateRecordController,
      view: () => import('./quick/CreateRecordView.vue'),
    })
  },
}
