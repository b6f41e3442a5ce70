/*
 * Defines the visitors page, which names no controller, and pushes it; the user whose visitors are
 * meant reaches the view as a prop.
 */
import type { DbUser } from '#app/data/user/db-user.ts'
import type { BaseController } from '#app/kit/controller.ts'
import { definePage } from '#app/kit/navigation/page.ts'
import { push } from '#app/kit/navigation/stack.ts'

const visitorsPage = definePage({ name: '/community/visitors', view: () => import('./HomepageVisitor.vue') })

/** Shows who has looked at the user's homepage. */
export const openVisitors = (prevController: BaseController | undefined, user: DbUser) =>
  push(visitorsPage, { prevController, props: { user } })
