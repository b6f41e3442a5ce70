/*
 * Puts the user into the shared cache and opens the homepage with what the cache returns for his
 * id. A user with isLocal set is ignored: nothing is cached or opened.
 */
import type { DbUser } from '#app/data/user/db-user.ts'
import type { BaseController } from '#app/kit/controller.ts'
import { push } from '#app/kit/navigation/stack.ts'
import { PostListSharedCache } from '../cache/post-list-shared-cache.ts'
import { homepagePage } from './homepage-page.ts'

/** Opens the homepage of a user, which a placeholder hasn't. */
export async function openHomepage(prevController: BaseController | undefined, user: DbUser) {
  if (user.isLocal) return
  const cache = PostListSharedCache.instance
  cache.addUser([user])
  await push(homepagePage, { prevController, argv: cache.getUser(user.userId) })
}
