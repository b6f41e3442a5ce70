/*
 * Registers one page by name and leaves its view unloaded until `view` is called.
 */
import { definePage } from '#app/kit/navigation/page.ts'
import type { NamedPages } from '#app/kit/navigation/routes.ts'

export const pages: NamedPages = {
  '/local-auth': async () => definePage({ name: '/local-auth', view: () => import('./LocalAuthView.vue') }),
}
