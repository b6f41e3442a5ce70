/*
 * Leads the settings path to its page; the controller's module is imported when the entry is
 * called, the view through its own function.
 */
import { definePage } from '#app/kit/navigation/page.ts'
import type { NamedPages } from '#app/kit/navigation/routes.ts'

export const pages: NamedPages = {
  '/home/profile/profile-settings': async () => {
    const { SettingsController } = await import('./settings-controller.ts')
    return definePage({
      name: '/home/profile/profile-settings',
      controller: SettingsController,
      view: () => import('./SettingsView.vue'),
    })
  },
}
