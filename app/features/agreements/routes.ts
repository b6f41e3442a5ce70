/*
 * Maps the agreement's path to its page, importing the module on demand.
 */
import type { NamedPages } from '#app/kit/navigation/routes.ts'

export const pages: NamedPages = {
  '/home/profile/user-agreement': () =>
    import('./user-agreement-page.ts').then(({ userAgreementPage }) => userAgreementPage),
}
