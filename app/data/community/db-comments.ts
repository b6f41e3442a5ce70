/*
 * Stores comments for the sync and gives them back to the server under the same keys. The values
 * common to all comments go through `readComment` and `writeComment`; this class adds those that
 * only the synced form has. Pictures and replies are carried along as JSON text and not
 * interpreted here.
 */
import { toText, writeJson, type JsonMap } from '#app/base/json.ts'
import { AttributeMixin } from '#app/data/record/attribute-mixin.ts'
import { integerOf, SyncDbInterface, syncedColumns } from '#app/data/record/sync-db-interface.ts'
import { defineCollection } from '#app/store/collection.ts'
import type { RowType } from '#app/store/schema.ts'
import { readComment, writeComment } from './comment-values.ts'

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
    // The shared reader returns exactly the field names of this class, so its result can be
    // assigned as a whole.
    Object.assign(this, readComment(json))
    this.calendarUuid = integerOf(json, 'calendar_uuid') ?? 0
    this.status = toText(json.status)
    this.attribute = toText(json.attribute) ?? ''
    this.oldImages = listText(json.images)
    this.oldReply = listText(json.reply)
  }

  override toJson(): JsonMap {
    return {
      ...super.toJson(),
      ...writeComment(this),
      reply: this.oldReply,
      images: this.oldImages,
      status: this.status ?? null,
      calendar_uuid: this.calendarUuid,
      attribute: this.attribute,
    }
  }

  /**
   * The mixin reads and writes its attributes through this pair, so `attribute` stays the one
   * place where they are kept.
   */
  get attributeMixin() {
    return this.attribute
  }
  set attributeMixin(text) {
    this.attribute = text
  }
}

/**
 * Text passes unchanged, which keeps a second round from quoting it again. An array is written as
 * JSON; anything else, such as null or an object, becomes an empty list.
 */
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
