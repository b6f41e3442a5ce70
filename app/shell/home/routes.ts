export const pages = {
  '/home': () => import('./home-page.ts').then(({ homePage }) => homePage),
}
