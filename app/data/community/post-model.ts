/*
 * Reads community posts from JSON, keeps one shared object for each post, and stores some of them
 * in a local collection. New JSON goes through `fromJson`, which updates the known object in
 * place, so pages that hold it see the change. A row read from the database is a separate object,
 * and `shownFor` leads from it to the shared one. Text and pictures are parsed from `content` only
 * when asked for.
 */
import { toEnum, type EnumOf } from '#app/base/enums.ts'
import { toBoolean, toList, toModel, toModels, toText, type JsonMap } from '#app/base/json.ts'
import { getUserId } from '#app/base/login.ts'
import { now, parseTime, type WallTime } from '#app/base/time.ts'
import { AttributeMixin } from '#app/data/record/attribute-mixin.ts'
import { DbAttributes } from '#app/data/record/db-attributes.ts'
import { integerOf } from '#app/data/record/sync-db-interface.ts'
import { defineCollection } from '#app/store/collection.ts'
import { Row, type WriteRules } from '#app/store/row.ts'
import type { RowType } from '#app/store/schema.ts'
import { ExpressionItem } from './expression-item.ts'
import { OneObject } from './one-object.ts'
import { PostBody } from './post-body.ts'
import { PostCollection } from './post-collection.ts'
import { takeReactions } from './reactions.ts'

export const PostStatus = { blacklist: 'blacklist', normal: 'normal' } as const
export type PostStatus = EnumOf<typeof PostStatus>

/**
 * Keyed by user and post id. A post without an id is never remembered.
 */
const posts = new OneObject<PostModel>()

/** A post of the community. Only those that a message of the user leads to are stored on the phone. */
export class PostModel extends AttributeMixin(Row) {
  static readonly typeName = 'PostModel'
  /** The server's. */
  id = 0
  userId = 0
  channelId?: number
  title?: string
  /** The JSON of a `VoiceRecordContext`. */
  content?: string
  createdAt?: WallTime
  updatedAt?: WallTime
  deleted?: WallTime
  like = 0
  disLike = 0
  love = 0
  favorite = 0
  report = 0
  readNumber = 0
  shareNumber = 0
  /** Comments and their replies. */
  replyNumber = 0
  status?: PostStatus
  isRecommend = false
  postType: string[] = []
  tags: string[] = []
  indexWords: string[] = []
  expression?: string
  replys?: string
  attribute = '{}'
  expressionArray: ExpressionItem[] = []
  /** What the user himself has done with it. */
  userOperate = new PostCollection()
  /**
   * Remembers the last parsed `content`, so the getters below can ask again without parsing anew.
   */
  private readonly body = new PostBody()

  /**
   * The post's one object, brought up to date. What the user did stays when the JSON, sent to everybody, is silent about
   * it. Of a deleted post nothing else is said.
   */
  static fromJson(json: JsonMap): PostModel {
    // Everything is read before the shared object is touched: if a value can't be read, the post
    // that pages show stays as it was.
    const values = readPost(json)
    // The bare post serves only when none is known under this id.
    const post = posts.of(PostModel.of({ id: values.id }))
    // The first deletion time stays, and later JSON without one can't revive the post.
    post.deleted ??= parseTime(json.Deleted)
    if (post.deleted) return post
    Object.assign(post, values)
    const own = toModel(json.user_operate, PostCollection.fromJson)
    // Must follow the assignment, since a reaction that the server doesn't know yet corrects the
    // new counts: a love of 4 becomes 5.
    if (own) takeReactions(post, own)
    return post
  }

  /** The object that pages show for a post which was read from the database. */
  static shownFor(stored: PostModel): PostModel {
    // A known object wins as it is; nothing of the stored row is copied into it.
    return posts.of(stored)
  }

  /**
   * Undefined when no object of this post is known to the present user.
   */
  static shownWithId(id: number) {
    return posts.withId(id)
  }

  /** The post is deleted, and gone from this phone, too. */
  forget() {
    // Must be set before saving, because `prepareSave` decides by it.
    this.deleted = now()
    return this.save()
  }

  /** Whatever object stands for the stored row. */
  override async prepareSave(): Promise<WriteRules> {
    if (!this.deleted) return {}
    // The shared object may differ from the one that was saved and then lacks its localId, so the
    // row is looked up by the server's id.
    const [stored] = await postModels.where({ id: this.id }).ids()
    this.localId = stored ?? this.localId
    return { isGone: true }
  }

  /**
   * The deletion and the user's own reactions are not written.
   */
  toJson(): JsonMap {
    return {
      id: this.id,
      created_at: this.createdAt ?? null,
      updated_at: this.updatedAt ?? null,
      channel_id: this.channelId ?? null,
      user_id: this.userId,
      title: this.title ?? null,
      like: this.like,
      read_number: this.readNumber,
      dis_like: this.disLike,
      love: this.love,
      favorite: this.favorite,
      share_number: this.shareNumber,
      report: this.report,
      post_type: this.postType,
      tags: this.tags,
      index_words: this.indexWords,
      content: this.content ?? null,
      reply_number: this.replyNumber,
      reply: this.replys ?? null,
      status: this.status ?? null,
      expression: this.expression ?? null,
      attribute: this.attribute,
      is_recommend: this.isRecommend,
      expression_array: this.expressionArray.map((item) => item.toJson()),
    }
  }

  get attributeMixin() {
    return this.attribute
  }
  set attributeMixin(text) {
    this.attribute = text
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

  /**
   * One file for each entry of `images`, in the same order.
   */
  get imageFiles() {
    return this.body.of(this.content).files
  }

  /** The topic that the text of a post without a channel names between two hash signs. */
  get channelTitle() {
    // Searches the raw JSON text. There may be no space between the signs, and the match is as
    // long as possible: "#a b#" gives nothing, "#a#b#" gives "ab".
    const topic = (this.channelId ?? 0) > 0 ? undefined : /#\S+#/.exec(this.content ?? '')
    return topic?.[0].replaceAll('#', '') ?? ''
  }

  get isAuthor() {
    // An id of 0 means that the author is unknown, and must not match a user id of 0.
    return this.userId !== 0 && this.userId === getUserId()
  }

  get isCard() {
    // A post counts as a card unless its attribute says otherwise.
    return this.getAttr(DbAttributes.isCard, toBoolean) ?? true
  }
}

/**
 * `Deleted` and `user_operate` are missing here on purpose: `fromJson` merges them, while these
 * values simply replace the old ones.
 */
const readPost = (json: JsonMap) => ({
  id: integerOf(json, 'id') ?? 0,
  userId: integerOf(json, 'user_id') ?? 0,
  channelId: integerOf(json, 'channel_id'),
  title: toText(json.title),
  content: toText(json.content),
  createdAt: parseTime(json.created_at),
  updatedAt: parseTime(json.updated_at),
  like: integerOf(json, 'like') ?? 0,
  disLike: integerOf(json, 'dis_like') ?? 0,
  love: integerOf(json, 'love') ?? 0,
  favorite: integerOf(json, 'favorite') ?? 0,
  report: integerOf(json, 'report') ?? 0,
  readNumber: integerOf(json, 'read_number') ?? 0,
  shareNumber: integerOf(json, 'share_number') ?? 0,
  replyNumber: integerOf(json, 'reply_number') ?? 0,
  status: toEnum(json.status, PostStatus),
  isRecommend: toBoolean(json.is_recommend) ?? false,
  postType: toList(json.post_type, String),
  tags: toList(json.tags, String),
  indexWords: toList(json.index_words, String),
  expression: toText(json.expression),
  replys: toText(json.reply),
  attribute: toText(json.attribute) ?? '{}',
  expressionArray: toModels(json.expression_array, ExpressionItem.fromJson),
})

/**
 * `channelTitle` is derived because it is a getter without a setter. `expressionArray` and
 * `userOperate` have no column, so a post read from the database starts with empty ones.
 */
export const postModels = defineCollection({
  type: PostModel as RowType<PostModel>,
  columns: {
    id: 'int',
    userId: 'int',
    channelId: 'int',
    channelTitle: 'text',
    title: 'text',
    content: 'text',
    createdAt: 'time',
    updatedAt: 'time',
    deleted: 'time',
    like: 'int',
    disLike: 'int',
    love: 'int',
    favorite: 'int',
    report: 'int',
    readNumber: 'int',
    shareNumber: 'int',
    replyNumber: 'int',
    status: 'text',
    isRecommend: 'bool',
    postType: 'list',
    tags: 'list',
    indexWords: 'list',
    expression: 'text',
    replys: 'text',
    attribute: 'json',
  },
  derived: ['channelTitle'],
  unique: ['id'],
})
