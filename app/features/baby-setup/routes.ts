/*
 * Defines the guide's page with two controllers, the guide's and the one that edits a baby's
 * calendar, both imported side by side when the route is called.
 */
import { definePage } from '#app/kit/navigation/page.ts'
import type { NamedPages } from '#app/kit/navigation/routes.ts'

export const pages: NamedPages = {
  '/guide': async () => {
    const [{ GuideController }, { CalendarBabyEditController }] = await Promise.all([
      import('./guide-controller.ts'),
      import('#app/features/calendar-profile/index.ts'),
    ])
    return definePage({
      name: '/guide',
      controller: [GuideController, CalendarBabyEditController],
      view: () => import('./GuideView.vue'),
    })
  },
}
