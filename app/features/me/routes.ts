/*
 * Loads the profile page only when its path is asked for.
 */
import type { NamedPages } from '#app/kit/navigation/routes.ts'

export const pages: NamedPages = {
  '/home/profile': () => import('./profile-page.ts').then(({ profilePage }) => profilePage),
}
