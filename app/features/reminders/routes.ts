/*
 * Offers the notification settings as a page; its controller is imported when the route is asked
 * for, its view through a function of its own.
 */
import { definePage } from '#app/kit/navigation/page.ts'
import type { NamedPages } from '#app/kit/navigation/routes.ts'

export const pages: NamedPages = {
  '/login/change-profile/notification': async () => {
    const { NotificationController } = await import('./settings/notification-controller.ts')
    return definePage({
      name: 'notification',
      controller: NotificationController,
      view: () => import('./settings/NotificationView.vue'),
    })
  },
}
