/*
 * Offers one test page, whose definition is built at load and shared by all openings, with the
 * plain BaseController.
 */
import { BaseController } from '#app/kit/controller.ts'
import { definePage } from '#app/kit/navigation/page.ts'
import type { NamedPages } from '#app/kit/navigation/routes.ts'

const testPage = definePage({ name: '/tindra-test', controller: BaseController, view: () => import('./TindraTestView.vue') })

export const pages: NamedPages = {
  '/tindra-test': async () => testPage,
}
