import type { DbUser } from '#app/data/user/db-user.ts'
import type { BaseController } from '#app/kit/controller.ts'
import { tellNotOpenYet } from '#app/kit/navigation/routes.ts'

/** Opens the homepage of a user, which a placeholder hasn't. */
export async function openHomepage(_prevController: BaseController | undefined, user: DbUser) {
  if (!user.isLocal) tellNotOpenYet()
}
