import { toEnum, type EnumOf } from '#app/base/enums.ts'
import { toBoolean, toInteger, type JsonMap } from '#app/base/json.ts'
import { registerType } from '#app/base/types.ts'
import type { Reaction } from '#app/data/community/reactions.ts'

/** What a user can do with a post or a comment. */
export const PostOperationType = {
  like: 'is_like',
  dislike: 'is_dislike',
  favorite: 'is_favorite',
  love: 'is_love',
  report: 'is_report',
  delete: 'delete',
  share: 'is_share',
} as const
export type PostOperationType = EnumOf<typeof PostOperationType>

export const reactions: Partial<Record<PostOperationType, Reaction>> = {
  is_like: 'like',
  is_favorite: 'favorite',
  is_love: 'love',
  is_report: 'repost',
}

export const OperationType = { post: 'post', comment: 'comment' } as const
export type OperationType = EnumOf<typeof OperationType>

/** Tells the server what the user has done; it answers with the same. */
export class PostLikeCollectionRequest {
  static readonly typeName = 'PostLikeCollectionRequest'
  operation: PostOperationType = PostOperationType.like
  /** Whether it holds from now on; nothing where that is no question. */
  state?: boolean
  /** Of the post or of the comment. */
  postId = 0
  operationType: OperationType = OperationType.post

  static of(values: Partial<PostLikeCollectionRequest>) {
    return Object.assign(new PostLikeCollectionRequest(), values)
  }

  static fromJson(json: JsonMap) {
    const operation = toEnum(json.operation, PostOperationType) ?? PostOperationType.like
    return PostLikeCollectionRequest.of({
      operation,
      state: toBoolean(json[operation]),
      postId: toInteger(json.post_id) ?? 0,
      operationType: toEnum(json.operation_type, OperationType) ?? OperationType.post,
    })
  }

  /** The state travels under the operation's own name. */
  toJson(): JsonMap {
    return {
      ...(this.state !== undefined && { [this.operation]: this.state }),
      operation: this.operation,
      ...(this.postId && { post_id: this.postId }),
      operation_type: this.operationType,
    }
  }
}
registerType(PostLikeCollectionRequest)
