/*
 * Maps three history paths to loaders, so that a page's code is fetched when its path is first
 * needed. A loader awaits the controller's module, because definePage takes the class itself,
 * while the view is passed as a function and imported separately.
 */
import { definePage } from '#app/kit/navigation/page.ts'
import type { NamedPages } from '#app/kit/navigation/routes.ts'

export const pages: NamedPages = {
  '/home/menstruation/calendar-record': async () => {
    const { CalendarRecordController } = await import('./record/calendar-record-controller.ts')
    return definePage({
      name: 'calendar-record',
      controller: CalendarRecordController,
      view: () => import('./record/CalendarRecordView.vue'),
    })
  },
  '/home/menstruation/calendar-record-statistics': async () => {
    const { CalendarRecordStatisticsController } = await import('./statistics/calendar-record-statistics-controller.ts')
    return definePage({
      name: 'calendar-record-statistics',
      controller: CalendarRecordStatisticsController,
      view: () => import('./statistics/CalendarRecordStatisticsView.vue'),
    })
  },
  '/home/menstruation/calendar-record-totalstatistics': async () => {
    // The day-by-day page finds this same controller for its overview, so a change to it shows in
    // both places.
    const { CalendarRecordTotalstatisticsController } = await import('./totals/calendar-record-totalstatistics-controller.ts')
    return definePage({
      name: 'calendar-record-totalstatistics',
      controller: CalendarRecordTotalstatisticsController,
      view: () => import('./totals/TotalsPage.vue'),
    })
  },
}
