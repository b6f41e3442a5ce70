/*
 * Maps two paths to async functions that build a page on demand. Calling one imports the
 * controller's module first, because the definition needs the class itself, while the view is
 * handed over as a function that imports it later.
 */
import { definePage } from '#app/kit/navigation/page.ts'
import type { NamedPages } from '#app/kit/navigation/routes.ts'

export const pages: NamedPages = {
  '/home/menstruation/menstruation-form': async () => {
    const { MenstruationFormController } = await import('./page/menstruation-form-controller.ts')
    return definePage({
      name: 'menstruation-form',
      controller: MenstruationFormController,
      view: () => import('./page/MenstruationFormView.vue'),
    })
  },
  '/home/menstruation/menstruation-record': async () => {
    const { MenstruationRecordController } = await import('./page/menstruation-record-controller.ts')
    return definePage({
      name: 'menstruation-record',
      controller: MenstruationRecordController,
      view: () => import('./page/MenstruationRecordView.vue'),
    })
  },
}
