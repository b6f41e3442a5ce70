import type { DbUser } from '#app/data/user/db-user.ts'
import type { BaseController } from '#app/kit/controller.ts'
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
export async function showUserDressup(prevController: BaseController, user: DbUser) {
  const { default: UserDressupDialog } = await import('./UserDressupDialog.vue')
  return showPlatformModalBottomSheet(UserDressupDialog, { prevController, props: { user } })
}
