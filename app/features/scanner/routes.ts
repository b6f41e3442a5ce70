/*
 * Offers the scanner as a page, and imports its controller only when the route is asked for.
 */
import { definePage } from '#app/kit/navigation/page.ts'
import type { NamedPages } from '#app/kit/navigation/routes.ts'

export const pages: NamedPages = {
  '/scanner': async () => {
    const { ScannerController } = await import('./scanner-controller.ts')
    return definePage({ name: '/scanner', controller: ScannerController, view: () => import('./ScannerView.vue') })
  },
}
