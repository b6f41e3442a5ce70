import { definePage } from '#app/kit/navigation/page.ts'

export const homePage = definePage({ name: '/home', view: () => import('./HomePage.vue') })
