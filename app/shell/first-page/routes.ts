/*
 * Defines the video introduction page, whose view loads only when asked for.
 */
import { definePage } from '#app/kit/navigation/page.ts'

const firstPage = definePage({ name: '/video-introduction', view: () => import('./FirstPage.vue') })

export const pages = {
  '/video-introduction': async () => firstPage,
}
