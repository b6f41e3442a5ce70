/*
 * Looks up the ids in the shared cache and pushes a page with the users found. Those with isLocal
 * set are dropped, so the page may show fewer people than ids, or none.
 */
import type { BaseController } from '#app/kit/controller.ts'
import { definePage } from '#app/kit/navigation/page.ts'
import { push } from '#app/kit/navigation/stack.ts'
import { PostListSharedCache } from '../../cache/post-list-shared-cache.ts'

const usersPage = definePage({ name: '/community/users', view: () => import('./InteractiveUserListView.vue') })

/** Shows those of the people whom this phone knows. */
export function openUserList(prevController: BaseController, userIds: readonly number[]) {
  const users = userIds.map((id) => PostListSharedCache.instance.getUser(id)).filter(({ isLocal }) => !isLocal)
  return push(usersPage, { prevController, props: { users } })
}
