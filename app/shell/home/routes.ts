import { definePage } from '#app/kit/navigation/page.ts'
import type { NamedPages } from '#app/kit/navigation/routes.ts'

const posts = async () => definePage({ name: '/home/duskLeafPostHome', view: () => import('./ComingTab.vue') })

export const pages: NamedPages = {
  '/home': () => import('./home-page.ts').then(({ homePage }) => homePage),
  '/home/duskLeafPostHome': Object.assign(posts, { isStandIn: true }),
}
