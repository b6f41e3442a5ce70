export const pages = {
  '/home/big-event': () => import('./home/big-event-page.ts').then(({ bigEventPage }) => bigEventPage),
}
