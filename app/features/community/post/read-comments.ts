import { Postcomments } from '#app/data/community/postcomments.ts'
import { RespListModel } from '#app/kit/lists/paged/resp-list-model.ts'
import { WebSocketController } from '#app/link/socket/web-socket-controller.ts'
import { PostListSharedCache } from '../cache/post-list-shared-cache.ts'
import { ReqCommentList } from './comment-requests.ts'

/** The server's pages are as long, but for the last one. */
const pageRows = 10

/** Asks for a page of comments or replies, and remembers who wrote them. */
export async function readComments(asked: Partial<ReqCommentList>) {
  const reply = await WebSocketController.businessInstance.sendAsync(ReqCommentList.of(asked), RespListModel)
  if (!reply) throw new Error('The server has not answered')
  PostListSharedCache.instance.addUser(reply.users)
  const comments = reply.getData(Postcomments)
  return { comments, isLast: comments.length < pageRows }
}
