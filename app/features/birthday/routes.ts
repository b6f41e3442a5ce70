/*
 * Maps the birthday record route to a loader that imports its controller on demand and leaves the
 * view to a later import.
 */
import { definePage } from '#app/kit/navigation/page.ts'
import type { NamedPages } from '#app/kit/navigation/routes.ts'

export const pages: NamedPages = {
  '/home/birthday-record': async () => {
    const { BirthdayRecordController } = await import('./birthday-record-controller.ts')
    return definePage({
      name: '/home/birthday-record',
      controller: BirthdayRecordController,
      view: () => import('./BirthdayRecordView.vue'),
    })
  },
}
