/*
 * Defines the dashboard page with two controllers, one for the rail of channels and one for the
 * user's own list; the view is imported on demand.
 */
import { definePage } from '#app/kit/navigation/page.ts'
import { MyListController } from '../feed/my-list-controller.ts'
import { DashboardController } from './dashboard-controller.ts'

export const dashboardPage = definePage({
  name: '/home/dashboard',
  controller: [DashboardController, MyListController],
  view: () => import('./DashboardView.vue'),
})
