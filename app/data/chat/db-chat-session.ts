/*
 * Keeps the user's conversations with the assistant as synced rows, and gives the id by which
 * messages refer to them. The base class reads and writes what all synced rows share, and this
 * class adds its own keys. Messages carry a session's `talkId` as their `chatSessionId`, where a
 * negative number means that the session has no server id at present. Pages get their list from
 * `chatSessionsOf`, which leaves out deleted rows and those of other users.
 */
import { toEnum, type EnumOf } from '#app/base/enums.ts'
import { toInteger, toList, toText, type JsonMap } from '#app/base/json.ts'
import { getUserId } from '#app/base/login.ts'
import { AttributeMixin } from '#app/data/record/attribute-mixin.ts'
import { integerOf, SyncDbInterface, syncedColumns } from '#app/data/record/sync-db-interface.ts'
import { required } from '#app/data/user/required.ts'
import { defineCollection } from '#app/store/collection.ts'
import type { RowType } from '#app/store/schema.ts'

/** A talk with the assistant, or questions about one's own records. */
export const ChatType = { live: 'live', qa: 'qa' } as const
export type ChatType = EnumOf<typeof ChatType>

/**
 * Marks a session as questions about records when it is among the `indexWords`.
 */
const questionsWord = '-qa-'

/** A conversation with the assistant. Only the server makes them. */
export class DbChatSession extends AttributeMixin(SyncDbInterface) {
  static readonly typeName = 'DbChatSession'
  calendarUuid = 0
  userId = 0
  title = ''
  userListJson?: string
  /** The persona with whom the user talks. */
  promptId?: number
  /** With what the persona opens the conversation. */
  prompt?: string
  status?: string
  attribute = ''
  chatType: ChatType = ChatType.live
  indexWords: string[] = []

  /**
   * User, title and attribute must be there. An unknown or missing chat type counts as a live
   * talk.
   */
  override fromJson(json: JsonMap) {
    super.fromJson(json)
    this.calendarUuid = integerOf(json, 'calendar_uuid') ?? 0
    this.userId = required(json, 'user_id', toInteger)
    this.title = required(json, 'title', toText)
    this.userListJson = toText(json.user_list_json)
    this.promptId = integerOf(json, 'prompt_id')
    this.prompt = toText(json.prompt)
    this.status = toText(json.status)
    this.attribute = required(json, 'attribute', toText)
    this.chatType = toEnum(json.chat_type, ChatType) ?? ChatType.live
    this.indexWords = toList(json.index_words, String)
  }

  /**
   * The shared values come first, so a key of this class would win over the same key there.
   */
  override toJson(): JsonMap {
    return {
      ...super.toJson(),
      user_id: this.userId,
      title: this.title,
      chat_type: this.chatType,
      calendar_uuid: this.calendarUuid,
      user_list_json: this.userListJson ?? null,
      prompt_id: this.promptId ?? null,
      prompt: this.prompt ?? null,
      status: this.status ?? null,
      index_words: this.indexWords,
      attribute: this.attribute,
    }
  }

  /**
   * Tells the mixin which field holds its text; `DbChatLogs` keeps it in `attr` instead.
   */
  get attributeMixin() {
    return this.attribute
  }
  set attributeMixin(text) {
    this.attribute = text
  }

  /** By which its messages know it. While the server has lost it that is no id of the server. */
  get talkId() {
    return DbChatSession.talkIdOf(this)
  }

  /**
   * With uuid 12 and remoteId 40 the result is 40; without a remoteId it is -12. Messages under a
   * negative id wait, as `DbChatLogs.waitsUntil` checks for exactly that, so the sign must stay.
   */
  static talkIdOf({ uuid, remoteId }: Pick<DbChatSession, 'uuid' | 'remoteId'>) {
    return remoteId ?? -uuid
  }

  /**
   * Goes by the index word and not by `chatType`, which may differ.
   */
  get isQa() {
    return this.indexWords.includes(questionsWord)
  }
}

/**
 * The last index fits `chatSessionsOf`, which picks by calendar and sorts by creation time.
 */
export const dbChatSessions = defineCollection({
  type: DbChatSession as RowType<DbChatSession>,
  columns: {
    ...syncedColumns,
    calendarUuid: 'int',
    userId: 'int',
    title: 'text',
    userListJson: 'text',
    promptId: 'int',
    prompt: 'text',
    status: 'text',
    attribute: 'json',
    chatType: 'text',
    indexWords: 'list',
  },
  unique: ['uuid'],
  indexes: ['remoteId', 'isSync', ['calendarUuid', 'createdAt']],
})

/** The user's own, the newest first. */
export const chatSessionsOf = (calendarUuid: number) =>
  dbChatSessions.where({ userId: getUserId(), calendarUuid, isDelete: false }).sort('-createdAt', '-localId')
