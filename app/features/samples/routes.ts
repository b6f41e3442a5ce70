/*
 * Offers the page of samples, defined once and shared by every call.
 */
import { definePage } from '#app/kit/navigation/page.ts'
import type { NamedPages } from '#app/kit/navigation/routes.ts'

const samplesPage = definePage({ name: '/samples', view: () => import('./SamplesPage.vue') })

export const pages: NamedPages = {
  '/samples': async () => samplesPage,
}
