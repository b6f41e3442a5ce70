/*
 * Translates the values that all forms of a comment share between the server's keys and the
 * fields. A missing number becomes 0 and a missing text empty, so assigning the result to an
 * existing comment overwrites its old values.
 */
import { toText, type JsonMap } from '#app/base/json.ts'
import { integerOf } from '#app/data/record/sync-db-interface.ts'

/** What every form of a comment says under the same keys. */
export const readComment = (json: JsonMap) => ({
  userId: integerOf(json, 'user_id') ?? 0,
  channelId: integerOf(json, 'channel_id') ?? 0,
  postId: integerOf(json, 'post_id') ?? 0,
  like: integerOf(json, 'like') ?? 0,
  content: toText(json.content) ?? '',
  replyNumber: integerOf(json, 'reply_number') ?? 0,
  parentId: integerOf(json, 'parent_id') ?? 0,
  replyUserId: integerOf(json, 'reply_user_id') ?? 0,
  channelType: integerOf(json, 'channel_type') ?? 0,
})

/**
 * Takes any object with these fields, such as a whole `DbComments`, and leaves its other fields
 * out.
 */
export const writeComment = (comment: ReturnType<typeof readComment>): JsonMap => ({
  user_id: comment.userId,
  channel_id: comment.channelId,
  post_id: comment.postId,
  like: comment.like,
  content: comment.content,
  reply_number: comment.replyNumber,
  parent_id: comment.parentId,
  reply_user_id: comment.replyUserId,
  channel_type: comment.channelType,
})
