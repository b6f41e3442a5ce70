import { definePage } from '#app/kit/navigation/page.ts'
import type { NamedPages } from '#app/kit/navigation/routes.ts'

export const pages: NamedPages = {
  '/home/menstruation/menstruation-users': async () =>
    definePage({ name: 'calendars', view: () => import('./calendars/CalendarsView.vue') }),
}
