/*
 * Offers three settings pages, each defined anew when its route is asked for and with its view
 * imported separately. Privacy has no controller; the other two use the plain base one.
 */
import { BaseController } from '#app/kit/controller.ts'
import { definePage } from '#app/kit/navigation/page.ts'
import type { NamedPages } from '#app/kit/navigation/routes.ts'

export const pages: NamedPages = {
  '/home/profile/general-settings': async () =>
    definePage({ name: 'general-settings', controller: BaseController, view: () => import('./GeneralSettings.vue') }),
  '/home/profile/privacy-security': async () =>
    definePage({ name: 'privacy-security', view: () => import('./PrivacySecurity.vue') }),
  '/home/profile/appearance': async () =>
    definePage({ name: 'appearance', controller: BaseController, view: () => import('./Appearance.vue') }),
}
