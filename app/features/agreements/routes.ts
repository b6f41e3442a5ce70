export const pages = {
  '/home/profile/user-agreement': () =>
    import('./user-agreement-page.ts').then(({ userAgreementPage }) => userAgreementPage),
}
