/*
 * Ties the addresses of two pages to functions that build them: a controller is imported when its
 * function runs, and the view stays a function of its own, so reading this table loads nothing of
 * either page.
 */
import { definePage } from '#app/kit/navigation/page.ts'
import type { NamedPages } from '#app/kit/navigation/routes.ts'

export const pages: NamedPages = {
  '/home/menstruation': async () => {
    const { MenstruationController } = await import('./home/menstruation-controller.ts')
    return definePage({
      name: 'menstruation',
      controller: MenstruationController,
      view: () => import('./home/MenstruationView.vue'),
    })
  },
  '/home/menstruation/record-display-setting': async () => {
    const { RecordDisplaySettingController } = await import('./settings/record-display-setting-controller.ts')
    return definePage({
      name: 'record-display-setting',
      controller: RecordDisplaySettingController,
      view: () => import('./settings/RecordDisplaySettingView.vue'),
    })
  },
}
