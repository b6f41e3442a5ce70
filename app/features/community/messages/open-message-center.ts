import type { BaseController } from '#app/kit/controller.ts'
import { tellNotOpenYet } from '#app/kit/navigation/routes.ts'

/** Opens the inbox with the news of the app and of other users. */
export async function openMessageCenter(_prevController: BaseController) {
  tellNotOpenYet()
}
