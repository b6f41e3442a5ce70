/*
 * Maps page names to loaders. A page's module is imported only when its loader runs, and `then`
 * picks the page's definition out of it.
 */
import type { NamedPages } from '#app/kit/navigation/routes.ts'

export const pages: NamedPages = {
  '/home/dashboard': () => import('./dashboard/dashboard-page.ts').then(({ dashboardPage }) => dashboardPage),
  '/home/dashboard/post/new-post': () => import('./compose/new-post-page.ts').then(({ newPostPage }) => newPostPage),
  '/home/duskLeafPostHome': () => import('./feed/post-home-page.ts').then(({ postHomePage }) => postHomePage),
}
