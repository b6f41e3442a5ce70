/*
 * Opens the two views of dressing up. The user's own choice is a full page pushed on the stack
 * with its own controller, while another's outfit is a bottom sheet that gets the user as a prop.
 * The sheet's component is imported first and shown once it has loaded.
 */
import type { DbUser } from '#app/data/user/db-user.ts'
import type { BaseController } from '#app/kit/controller.ts'
import { openWith } from '#app/kit/navigation/open-with.ts'
import { definePage } from '#app/kit/navigation/page.ts'
import { push } from '#app/kit/navigation/stack.ts'
import { showPlatformModalBottomSheet } from '#app/kit/sheet/sheet.ts'
import { DressUpHomeController } from './dress-up-home-controller.ts'

const dressUpPage = definePage({
  name: 'dress-up',
  controller: DressUpHomeController,
  view: () => import('./DressUpHomeView.vue'),
})

/** Lets the user choose how others see him. */
export const showDressUp = (prevController: BaseController) => push(dressUpPage, { prevController })

/** Shows what a user wears. */
export const showUserDressup = (prevController: BaseController, user: DbUser) =>
  openWith(() => import('./UserDressupDialog.vue'), ({ default: view }) =>
    showPlatformModalBottomSheet(view, { prevController, props: { user } }),
  )
