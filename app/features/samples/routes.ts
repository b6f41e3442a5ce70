import { definePage } from '#app/kit/navigation/page.ts'
import type { NamedPages } from '#app/kit/navigation/routes.ts'

const samplesPage = definePage({ name: '/tindra-test', view: () => import('./SamplesPage.vue') })

export const pages: NamedPages = {
  '/tindra-test': async () => samplesPage,
}
