/*
 * Maps route names to functions that import their pages, so a page's code is loaded when it is
 * asked for. Both big-event names share one loader and thus one page.
 */
import { definePage } from '#app/kit/navigation/page.ts'
import type { NamedPages } from '#app/kit/navigation/routes.ts'

const bigEvent = () => import('./home/big-event-page.ts').then(({ bigEventPage }) => bigEventPage)

export const pages: NamedPages = {
  '/home/big-event': bigEvent,
  /** The same for any calendar: `toNamed(name, { arguments: { current: member } })`. */
  '/home/menstruation/big-event': bigEvent,
  '/home/big-event/pelloqYearCalendar': async () =>
    definePage({ name: 'year-calendar', view: () => import('./calendar/YearCalendarView.vue') }),
}
