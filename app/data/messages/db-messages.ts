import { toText, type JsonMap } from '#app/base/json.ts'
import { parseTime, type WallTime } from '#app/base/time.ts'
import { AttributeMixin } from '#app/data/record/attribute-mixin.ts'
import { integerOf, SyncDbInterface, syncedColumns } from '#app/data/record/sync-db-interface.ts'
import { defineCollection } from '#app/store/collection.ts'
import type { SaveOptions } from '#app/store/row.ts'
import type { RowType } from '#app/store/schema.ts'

/** The `msgType` of news of the makers. */
export const systemMessage = 'system'

/** An entry of the inbox. Only the server writes them; this phone adds whether the user has read them. */
export class DbMessages extends AttributeMixin(SyncDbInterface) {
  static readonly typeName = 'DbMessages'
  /** Whom it comes from. */
  userId = 0
  /** Whom it is for: 0 is everybody. */
  reviceUserId = 0
  title = ''
  content = ''
  msgType = ''
  options = '{}'
  /** 1 once it was read. */
  isRead = 0
  relationId?: string
  /** Nobody sees or counts it before. */
  reminder?: WallTime

  override fromJson(json: JsonMap) {
    super.fromJson(json)
    this.userId = integerOf(json, 'user_id') ?? 0
    this.reviceUserId = integerOf(json, 'revice_user_id') ?? 0
    this.title = toText(json.title) ?? ''
    this.content = toText(json.content) ?? ''
    this.msgType = toText(json.msg_type) ?? ''
    this.options = toText(json.options) ?? '{}'
    this.isRead = integerOf(json, 'is_read') ?? 0
    this.relationId = toText(json.relation_id)
    this.reminder = parseTime(json.reminder)
  }

  override toJson(): JsonMap {
    return {
      ...super.toJson(),
      user_id: this.userId,
      revice_user_id: this.reviceUserId,
      title: this.title,
      content: this.content,
      msg_type: this.msgType,
      options: this.options,
      is_read: this.isRead,
      relation_id: this.relationId ?? null,
      reminder: this.reminder ?? null,
    }
  }

  get attributeMixin() {
    return this.options
  }
  set attributeMixin(text) {
    this.options = text
  }

  /** The server doesn't know what was read here, so its next version must not make the message new again. */
  override copyItem(other: DbMessages) {
    super.copyItem(other)
    this.isRead ||= other.isRead
  }

  /** Nothing of it goes up; a row that waited for its upload would never take a new version. */
  override prepareSave(options: SaveOptions) {
    return super.prepareSave({ ...options, isSync: false })
  }
}

export const dbMessages = defineCollection({
  type: DbMessages as RowType<DbMessages>,
  columns: {
    ...syncedColumns,
    userId: 'int',
    reviceUserId: 'int',
    title: 'text',
    content: 'text',
    msgType: 'text',
    options: 'json',
    isRead: 'int',
    relationId: 'text',
    reminder: 'time',
  },
  unique: ['uuid'],
  indexes: ['remoteId', 'updatedAt', ['reviceUserId', 'isRead']],
})
