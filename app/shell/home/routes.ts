/*
 * Loads the home page's definition only when '/home' is opened.
 */
import type { NamedPages } from '#app/kit/navigation/routes.ts'

export const pages: NamedPages = {
  '/home': () => import('./home-page.ts').then(({ homePage }) => homePage),
}
