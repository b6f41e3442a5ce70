import { definePage } from '#app/kit/navigation/page.ts'
import type { NamedPages } from '#app/kit/navigation/routes.ts'

const comingTab = (name: string) =>
  Object.assign(async () => definePage({ name, view: () => import('./ComingTab.vue') }), { isStandIn: true })

export const pages: NamedPages = {
  '/home': () => import('./home-page.ts').then(({ homePage }) => homePage),
  '/home/duskLeafPostHome': comingTab('/home/duskLeafPostHome'),
}
