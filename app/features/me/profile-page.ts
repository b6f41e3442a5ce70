/*
 * Binds a controller and a view that is loaded on demand to '/home/profile'.
 */
import { definePage } from '#app/kit/navigation/page.ts'
import { ProfileController } from './profile-controller.ts'

export const profilePage = definePage({
  name: '/home/profile',
  controller: ProfileController,
  view: () => import('./ProfileScreen.vue'),
})
