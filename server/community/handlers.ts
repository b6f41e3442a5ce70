/*
 * Ties community requests to their answers: channels, posts, reactions, comments and visitors. A
 * request for a page of posts may also be a homepage visit or a handful of hearts, told apart by
 * `service`. What writes goes through `saving`, while plain reading is answered directly. Opening
 * a post's comments also marks the post as open on the connection, which later pushes depend on.
 */
import { publicUsers } from '../accounts/users.ts'
import { refuseUnless } from '../refusal.ts'
import type { Connection } from '../socket/connection.ts'
import { type Handler, saving } from '../socket/handler.ts'
import { listChannels } from './channels.ts'
import { type CommentPage, listComments } from './comments.ts'
import { type FeedPage, readFeed } from './feeds.ts'
import { giveHearts, listVisitors, visitHomepage } from './homepage.ts'
import { openPost, showPost } from './open-posts.ts'
import { type NewPost, savePost } from './posts.ts'
import { react, type Reaction } from './react.ts'
import { type NewComment, saveComment } from './write-comments.ts'

const listModel = 'RespListModel'

export const communityHandlers: Record<string, Handler> = {
  ReqChannels: { response: 'RespChannels', answer: listChannels },
  ReqPost: {
    // The name has to fit the shape that `answerPage` gives: a visit returns `data`, hearts return
    // `posts`.
    response: ({ service }: FeedPage) => (service === 'homepage_open' ? listModel : 'RespPostList'),
    answer: answerPage,
  },
  ReqNewPostParams: {
    response: listModel,
    // For an edit `channel_id` holds the post's id. The push stands before `saving`, so it goes
    // out even if `savePost` refuses the edit.
    answer: (connection, sent: NewPost) => {
      // Whoever edits an older version gets the newest before he is refused, and joins the two.
      if (sent.updated_at) showPost(connection, sent.channel_id ?? 0)
      const post = saving(connection, () => savePost(connection, sent))
      return { has_more: false, users: publicUsers(connection.server, [post.user_id]), data: { post } }
    },
  },
  PostLikeCollectionRequest: {
    response: 'PostLikeCollectionRequest',
    // The phone gets its own message back, whatever `react` did with it.
    answer: (connection, reaction: Reaction) => {
      saving(connection, () => react(connection, reaction))
      return reaction
    },
  },
  ReqCommentList: { response: listModel, answer: answerComments },
  PostCommentRequest: {
    response: listModel,
    answer: (connection, comment: NewComment) => saving(connection, () => saveComment(connection, comment)),
  },
  ReqList: {
    response: listModel,
    answer: (connection, page: FeedPage) => {
      // `ReqList` serves just the visitors of a homepage; another service is refused rather than
      // answered with an empty list.
      refuseUnless(page.service === 'homepage_visitor', '此功能暂未开放')
      return listVisitors(connection, page)
    },
  },
}

/** Pages of posts, and what visitors do on a homepage. */
function answerPage(connection: Connection, page: FeedPage) {
  // In these requests `channel_id` carries the id of the homepage's owner, not a channel. Without
  // one it is 0.
  const { service, channel_id: ownerId = 0 } = page
  if (service === 'homepage_open') return saving(connection, () => visitHomepage(connection, ownerId))
  if (service === 'homepage_like') return saving(connection, () => giveHearts(connection, ownerId, page))
  return readFeed(connection, page)
}

function answerComments(connection: Connection, page: CommentPage) {
  // Only the first page of a post's comments opens the post. With a `last_id` the phone is paging
  // on, and with a `channel_type` the request isn't treated as opening a post.
  if (!page.channel_type && !page.last_id) openPost(connection, page.post_id)
  return listComments(connection, page)
}
