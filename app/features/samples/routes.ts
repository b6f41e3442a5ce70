import { definePage } from '#app/kit/navigation/page.ts'

const samplesPage = definePage({ name: '/tindra-test', view: () => import('./SamplesPage.vue') })

export const pages = {
  '/tindra-test': async () => samplesPage,
}
