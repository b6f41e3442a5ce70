import { toText, writeJson, type JsonMap } from '#app/base/json.ts'
import { AttributeMixin } from '#app/data/record/attribute-mixin.ts'
import { integerOf, SyncDbInterface, syncedColumns } from '#app/data/record/sync-db-interface.ts'
import { defineCollection } from '#app/store/collection.ts'
import type { RowType } from '#app/store/schema.ts'

/** A comment as it is synced. No page shows it: `Postcomments` come with their post. */
export class DbComments extends AttributeMixin(SyncDbInterface) {
  static readonly typeName = 'DbComments'
  userId = 0
  calendarUuid = 0
  channelId = 0
  postId = 0
  like = 0
  content = ''
  replyNumber = 0
  status?: string
  parentId = 0
  replyUserId = 0
  channelType = 0
  attribute = ''
  /** JSON lists, as they came. */
  oldImages = '[]'
  oldReply = '[]'

  override fromJson(json: JsonMap) {
    super.fromJson(json)
    this.userId = integerOf(json, 'user_id') ?? 0
    this.calendarUuid = integerOf(json, 'calendar_uuid') ?? 0
    this.channelId = integerOf(json, 'channel_id') ?? 0
    this.postId = integerOf(json, 'post_id') ?? 0
    this.like = integerOf(json, 'like') ?? 0
    this.content = toText(json.content) ?? ''
    this.replyNumber = integerOf(json, 'reply_number') ?? 0
    this.status = toText(json.status)
    this.parentId = integerOf(json, 'parent_id') ?? 0
    this.replyUserId = integerOf(json, 'reply_user_id') ?? 0
    this.channelType = integerOf(json, 'channel_type') ?? 0
    this.attribute = toText(json.attribute) ?? ''
    this.oldImages = listText(json.images)
    this.oldReply = listText(json.reply)
  }

  override toJson(): JsonMap {
    return {
      ...super.toJson(),
      channel_id: this.channelId,
      user_id: this.userId,
      post_id: this.postId,
      like: this.like,
      content: this.content,
      reply_number: this.replyNumber,
      reply_user_id: this.replyUserId,
      parent_id: this.parentId,
      reply: this.oldReply,
      images: this.oldImages,
      status: this.status ?? null,
      channel_type: this.channelType,
      calendar_uuid: this.calendarUuid,
      attribute: this.attribute,
    }
  }

  get attributeMixin() {
    return this.attribute
  }
  set attributeMixin(text) {
    this.attribute = text
  }
}

const listText = (value: unknown) => (typeof value === 'string' ? value : Array.isArray(value) ? writeJson(value) : '[]')

export const dbComments = defineCollection({
  type: DbComments as RowType<DbComments>,
  columns: {
    ...syncedColumns,
    userId: 'int',
    calendarUuid: 'int',
    channelId: 'int',
    postId: 'int',
    like: 'int',
    content: 'text',
    replyNumber: 'int',
    status: 'text',
    parentId: 'int',
    replyUserId: 'int',
    channelType: 'int',
    attribute: 'json',
    oldImages: 'text',
    oldReply: 'text',
  },
  unique: ['uuid'],
  indexes: ['remoteId', 'isSync'],
})
