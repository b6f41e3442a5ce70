import { definePage } from '#app/kit/navigation/page.ts'

export const pages = {
  '/local-auth': async () => definePage({ name: '/local-auth', view: () => import('./LocalAuthView.vue') }),
}
