import type { NamedType } from '#app/base/types.ts'
import { RespListModel } from '#app/kit/lists/paged/resp-list-model.ts'
import { askServer } from '../cache/ask-server.ts'
import { PostListSharedCache } from '../cache/post-list-shared-cache.ts'

/** Answers with the stored post or comment; sent again after a time-out it is the same one. Fails with what the user can be told. */
export async function storeBody<T extends object>(request: object, type: NamedType<T>, key: string, failure: string) {
  const reply = await askServer(request, RespListModel, failure)
  const stored = reply.find(type, key)
  if (!stored) throw new Error(failure)
  PostListSharedCache.instance.addUser(reply.users)
  return stored
}
