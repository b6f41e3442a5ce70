import { toModel, toModels, toText, type JsonMap } from '#app/base/json.ts'
import { parseTime, type WallTime } from '#app/base/time.ts'
import { registerType } from '#app/base/types.ts'
import { integerOf } from '#app/data/record/sync-db-interface.ts'
import { observe } from '#app/store/row.ts'
import { readComment, writeComment } from './comment-values.ts'
import { OneObject } from './one-object.ts'
import { PostBody } from './post-body.ts'
import { PostCollection } from './post-collection.ts'
import { takeReactions } from './reactions.ts'

const comments = new OneObject<Postcomments>()

/** A comment on a post, or a reply to a comment, as pages show it; it is never stored on the phone. */
export class Postcomments {
  static readonly typeName = 'Postcomments'
  id = 0
  userId = 0
  createdAt?: WallTime
  updatedAt?: WallTime
  channelId = 0
  postId = 0
  like = 0
  /** The JSON of a `VoiceRecordContext`. */
  content = ''
  replyNumber = 0
  status = ''
  /** The comment on the post that this reply stands under; 0 for such a comment itself. */
  parentId = 0
  /** Whom a reply answers. */
  replyUserId = 0
  deleted?: WallTime
  channelType = 0
  /** The replies that came along, the oldest ones. */
  reply: Postcomments[] = []
  /** What the user himself has done with it. */
  userOperate = new PostCollection()
  private readonly body = new PostBody()

  constructor() {
    return observe(this)
  }

  /** The comment's one object, brought up to date. A deleted one stays deleted, whatever page was on its way. */
  static fromJson(json: JsonMap): Postcomments {
    const values = readValues(json)
    const comment = comments.of(Object.assign(new Postcomments(), { id: values.id }))
    Object.assign(comment, values)
    comment.deleted ??= parseTime(json.Deleted)
    if ('reply_array' in json) comment.reply = toModels(json.reply_array, Postcomments.fromJson)
    const own = toModel(json.user_operate, PostCollection.fromJson)
    if (own) takeReactions(comment, own)
    return comment
  }

  static shownWithId(id: number) {
    return comments.withId(id)
  }

  toJson(): JsonMap {
    return {
      ...writeComment(this),
      id: this.id,
      created_at: this.createdAt ?? null,
      updated_at: this.updatedAt ?? null,
      reply: this.reply.map((reply) => reply.toJson()),
      status: this.status,
      Deleted: this.deleted ?? null,
      user_operate: this.userOperate.toJson(),
    }
  }

  getContextModel() {
    return this.body.of(this.content).context
  }

  getContent() {
    return this.getContextModel().say
  }

  get images() {
    return this.getContextModel().images
  }
}
registerType(Postcomments)

const readValues = (json: JsonMap) => ({
  ...readComment(json),
  id: integerOf(json, 'id') ?? 0,
  createdAt: parseTime(json.created_at),
  updatedAt: parseTime(json.updated_at),
  status: toText(json.status) ?? '',
})
