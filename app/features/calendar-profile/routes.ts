/*
 * Maps route names to functions that build their pages. Each function imports its controller
 * first, since `definePage` is given the class itself, while the view is passed as a function that
 * imports it later. Controllers and views are therefore not loaded through this table until a
 * route is asked for.
 */
import { definePage } from '#app/kit/navigation/page.ts'
import type { NamedPages } from '#app/kit/navigation/routes.ts'

/**
 * Each key is repeated as the `name` of its page, so the two have to change together, along with
 * callers that use the path as text.
 */
export const pages: NamedPages = {
  '/home/menstruation/menstruation-apps': async () => {
    const { MenstruationAppsController } = await import('./profile/menstruation-apps-controller.ts')
    return definePage({
      name: '/home/menstruation/menstruation-apps',
      controller: MenstruationAppsController,
      view: () => import('./profile/MenstruationAppsView.vue'),
    })
  },
  '/home/menstruation/calendar-create': async () => {
    const { CalendarCreateController } = await import('./roles/calendar-create-controller.ts')
    return definePage({
      name: '/home/menstruation/calendar-create',
      controller: CalendarCreateController,
      view: () => import('./roles/CalendarCreateView.vue'),
    })
  },
  '/home/menstruation/calendar-baby-edit': async () => {
    const { CalendarBabyEditController } = await import('./creation/calendar-baby-edit-controller.ts')
    return definePage({
      name: '/home/menstruation/calendar-baby-edit',
      controller: CalendarBabyEditController,
      view: () => import('./creation/CalendarBabyEditView.vue'),
    })
  },
}
