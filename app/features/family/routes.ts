/*
 * Maps one path to the calendars page, which is defined on request and imports its view only when
 * needed.
 */
import { BaseController } from '#app/kit/controller.ts'
import { definePage } from '#app/kit/navigation/page.ts'
import type { NamedPages } from '#app/kit/navigation/routes.ts'

export const pages: NamedPages = {
  '/home/menstruation/menstruation-users': async () =>
    definePage({ name: 'calendars', controller: BaseController, view: () => import('./calendars/CalendarsView.vue') }),
}
