import { toEnum, type EnumOf } from '#app/base/enums.ts'
import { toList, toText, type JsonMap } from '#app/base/json.ts'
import { getUserId } from '#app/base/login.ts'
import { add, now } from '#app/base/time.ts'
import { AttributeMixin } from '#app/data/record/attribute-mixin.ts'
import { integerOf, SyncDbInterface, syncedColumns } from '#app/data/record/sync-db-interface.ts'
import { required } from '#app/data/user/required.ts'
import { defineCollection } from '#app/store/collection.ts'
import type { RowType } from '#app/store/schema.ts'
import { ChatType } from './db-chat-session.ts'

export const DbChatStatus = { blacklist: 'blacklist', normal: 'normal' } as const
export type DbChatStatus = EnumOf<typeof DbChatStatus>

export const DbChatLogsAttribute = {
  /** The server's id of the record that is talked about. */
  eventId: 'eventId',
} as const
export type DbChatLogsAttribute = EnumOf<typeof DbChatLogsAttribute>

/**
 * One message of a conversation with the assistant. What this phone writes goes up with the question, never with the
 * sync: such rows are saved with `isPermanentSync`.
 */
export class DbChatLogs extends AttributeMixin(SyncDbInterface) {
  static readonly typeName = 'DbChatLogs'
  calendarUuid = 0
  /** The server's id of the session; 0 is the talk without one. */
  chatSessionId = 0
  /** Who wrote it: a user, or a persona. */
  userId = 0
  /** Whose conversation it is; only this phone, which several may use, needs to know. */
  ownerId = 0
  /** What kind of conversation a first question opens; only this phone, until the server has opened it, needs to know. */
  chatType: ChatType = ChatType.live
  /** "user" or "assistant". */
  role?: string
  context = ''
  attr = ''
  botProfileId = 0
  status: DbChatStatus = DbChatStatus.normal
  stop: string[] = []
  tokenQuotaUsed?: number
  windowType?: string
  keywords: string[] = []
  like = 0
  disLike = 0

  /** What has come of it so far. */
  typingText?: string

  get isAssistant() {
    return this.role === 'assistant'
  }

  /** The assistant hasn't written all of it. */
  get isAwaited() {
    return this.isAssistant && !this.context && !this.isError
  }

  override fromJson(json: JsonMap) {
    super.fromJson(json)
    this.chatSessionId = integerOf(json, 'chat_session_id') ?? 0
    this.calendarUuid = integerOf(json, 'calendar_uuid') ?? 0
    this.userId = integerOf(json, 'user_id') ?? 0
    this.role = toText(json.role)
    this.context = required(json, 'context', toText)
    this.attr = required(json, 'attr', toText)
    this.botProfileId = integerOf(json, 'bot_profile_id') ?? 0
    this.status = toEnum(json.status, DbChatStatus) ?? DbChatStatus.normal
    this.stop = toList(json.stop, String)
    this.tokenQuotaUsed = integerOf(json, 'token_quota_used')
    this.windowType = toText(json.window_type)
    this.keywords = toList(json.keywords, String)
  }

  override toJson(): JsonMap {
    return {
      ...super.toJson(),
      chat_session_id: this.chatSessionId,
      calendar_uuid: this.calendarUuid,
      user_id: this.userId,
      role: this.role ?? null,
      context: this.context,
      attr: this.attr,
      bot_profile_id: this.botProfileId,
      status: this.status,
      stop: this.stop,
      token_quota_used: this.tokenQuotaUsed ?? null,
      window_type: this.windowType ?? null,
    }
  }

  get attributeMixin() {
    return this.attr
  }
  set attributeMixin(text) {
    this.attr = text
  }

  /** The server makes its rows from what was asked: they stand, however fast this phone's clock is. */
  override get isStandIn() {
    return this.isPermanentSync && !this.remoteId
  }

  /** It waits for its talk, which the server has lost. */
  override async waitsUntil() {
    return this.chatSessionId < 0 ? add(now(), { seconds: 3 }) : undefined
  }

  override async onSaveBefore() {
    await super.onSaveBefore()
    this.ownerId ||= getUserId()
  }

  override async updateIncremental() {
    this.ownerId = getUserId()
  }
}

export const dbChatLogs = defineCollection({
  type: DbChatLogs as RowType<DbChatLogs>,
  columns: {
    ...syncedColumns,
    calendarUuid: 'int',
    chatSessionId: 'int',
    userId: 'int',
    ownerId: 'int',
    chatType: 'text',
    role: 'text',
    context: 'text',
    attr: 'json',
    botProfileId: 'int',
    status: 'text',
    stop: 'list',
    tokenQuotaUsed: 'int',
    windowType: 'text',
    keywords: 'list',
    like: 'int',
    disLike: 'int',
  },
  unique: ['uuid'],
  indexes: ['remoteId', 'isSync', ['chatSessionId', 'createdAt']],
})

/** The user's own conversation, the newest message first. */
export function chatLogsOf({ chatSessionId, calendarUuid }: { chatSessionId: number; calendarUuid: number }) {
  const logs = dbChatLogs.where({ chatSessionId, calendarUuid, ownerId: getUserId(), isDelete: false })
  // A first question waits there for its session.
  const own = chatSessionId ? logs : logs.where({ chatType: ChatType.live })
  return own.sort('-createdAt', '-localId')
}
