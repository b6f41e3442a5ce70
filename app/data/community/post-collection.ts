/*
 * Holds one user's reactions to a post or a comment, as flags and two counts. `PostModel.fromJson`
 * reads one from the server's answer and hands it to `takeReactions`, which brings the post's own
 * up to date.
 */
import { toBoolean, type JsonMap } from '#app/base/json.ts'
import { parseTime, type WallTime } from '#app/base/time.ts'
import { integerOf } from '#app/data/record/sync-db-interface.ts'
import { observe } from '#app/store/row.ts'
import type { Reaction } from './reactions.ts'

/** What the user himself has done with a post or a comment. */
export class PostCollection {
  id = 0
  createdAt?: WallTime
  updatedAt?: WallTime
  userId = 0
  postId = 0
  like = false
  disLike = false
  love = false
  favorite = false
  /** He has reported it. */
  repost = false
  share = 0
  reply = 0
  /** What he did last, until the server is seen to know it. */
  readonly unconfirmed = new Map<Reaction, boolean>()

  /**
   * What a constructor returns replaces the new object, so callers hold the observed one. The
   * fields are already set at this point.
   */
  constructor() {
    return observe(this)
  }

  /**
   * Assigning to a new instance keeps it observed and gives it an empty `unconfirmed`. A missing
   * flag counts as not done.
   */
  static fromJson(json: JsonMap) {
    return Object.assign(new PostCollection(), {
      id: integerOf(json, 'id') ?? 0,
      createdAt: parseTime(json.created_at),
      updatedAt: parseTime(json.updated_at),
      userId: integerOf(json, 'user_id') ?? 0,
      postId: integerOf(json, 'post_id') ?? 0,
      like: toBoolean(json.like) ?? false,
      disLike: toBoolean(json.dis_like) ?? false,
      love: toBoolean(json.love) ?? false,
      favorite: toBoolean(json.favorite) ?? false,
      repost: toBoolean(json.repost) ?? false,
      share: integerOf(json, 'share') ?? 0,
      reply: integerOf(json, 'reply') ?? 0,
    })
  }

  /**
   * `unconfirmed` is left out, as it matters only on this device.
   */
  toJson(): JsonMap {
    return {
      id: this.id,
      created_at: this.createdAt ?? null,
      updated_at: this.updatedAt ?? null,
      user_id: this.userId,
      post_id: this.postId,
      like: this.like,
      dis_like: this.disLike,
      love: this.love,
      favorite: this.favorite,
      repost: this.repost,
      share: this.share,
      reply: this.reply,
    }
  }
}
