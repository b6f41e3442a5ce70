import type { JsonMap } from '#app/base/json.ts'
import type { WallTime } from '#app/base/time.ts'
import { registerType } from '#app/base/types.ts'
import type { VoiceRecordContext } from '#app/data/menstruation/voice-record-context.ts'
import { PostOp } from '#app/kit/lists/paged/req-list.ts'

/** What a list of comments stands under. */
export const ChannelType = { post: 0, comment: 1, subComment: 2 } as const
export type ChannelType = (typeof ChannelType)[keyof typeof ChannelType]

/** Asks for a page of comments, or of the replies to one; the answer is a `RespListModel` of `Postcomments`. */
export class ReqCommentList {
  static readonly typeName = 'ReqCommentList'
  channelType: ChannelType = ChannelType.post
  /** The post, or for replies the comment that they stand under. */
  postId = 0
  /** The last row that is shown; 0 asks for the first page. */
  lastId = 0
  /** The post's. */
  updatedAt?: WallTime

  static of(values: Partial<ReqCommentList>) {
    return Object.assign(new ReqCommentList(), values)
  }

  toJson(): JsonMap {
    return {
      channel_type: this.channelType,
      post_id: this.postId,
      last_id: this.lastId,
      op: this.lastId ? PostOp.pullDown : PostOp.pullUp,
      updated_at: this.updatedAt?.slice(0, 19) ?? null,
    }
  }
}

/** A new comment or reply; the answer is a `RespListModel` with the stored one under "Comment". */
export class PostCommentRequest {
  static readonly typeName = 'PostCommentRequest'
  postId = 0
  content?: VoiceRecordContext
  /** The comment that a reply stands under; 0 for a comment on the post. */
  parentId = 0
  /** Whom it answers; 0 for nobody. */
  replyUserId = 0

  static of(values: Partial<PostCommentRequest>) {
    return Object.assign(new PostCommentRequest(), values)
  }

  toJson(): JsonMap {
    return {
      post_id: this.postId,
      content: this.content?.toJson() ?? {},
      parent_id: this.parentId,
      reply_user_id: this.replyUserId,
    }
  }
}

for (const type of [ReqCommentList, PostCommentRequest]) registerType(type)
