import { Postcomments } from '#app/data/community/postcomments.ts'
import { RespListModel } from '#app/kit/lists/paged/resp-list-model.ts'
import { limits } from '#protocol/names.ts'
import { askServer } from '../cache/ask-server.ts'
import { PostListSharedCache } from '../cache/post-list-shared-cache.ts'
import { ReqCommentList } from './comment-requests.ts'

/** Asks for a page of comments or replies, and remembers who wrote them. Fails with what the user can be told. */
export async function readComments(asked: Partial<ReqCommentList>) {
  const reply = await askServer(ReqCommentList.of(asked), RespListModel, '评论没有加载出来，请检查网络')
  PostListSharedCache.instance.addUser(reply.users)
  const comments = reply.getData(Postcomments)
  return { comments, isLast: comments.length < limits.communityRows }
}
