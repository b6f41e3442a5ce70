import { toBoolean, toInteger, toModel, toText, type JsonMap } from '#app/base/json.ts'
import { registerType } from '#app/base/types.ts'
import { DbBotProfile } from '#app/data/chat/db-bot-profile.ts'
import type { DbChatLogs } from '#app/data/chat/db-chat-logs.ts'
import { ChatType, DbChatSession } from '#app/data/chat/db-chat-session.ts'
import type { StorageMode } from '#app/data/record/storage-mode.ts'

interface Turn {
  /** The persona; 0 leaves it to the server. */
  roleId?: number
  userLog: DbChatLogs
  /** Still empty: the answer comes under its uuid. */
  assistantLog: DbChatLogs
  /** The user answers a greeting that only this phone knows. */
  isWelcome?: boolean
  chatSessionId?: number
  chatType: ChatType
  /** Of the calendar in which one talks: the server may not know yet that it is private. */
  storageMode?: StorageMode
}

/** What the user says to the assistant. The server answers a uuid once, however often it is sent. */
export class ChatMessage {
  static readonly typeName = 'ChatMessage'
  private readonly turn: Turn

  constructor(turn: Turn) {
    this.turn = turn
  }

  toJson(): JsonMap {
    const { roleId = 0, userLog, assistantLog, isWelcome = false, chatSessionId = 0, chatType, storageMode } = this.turn
    return {
      role_id: roleId,
      user_log: userLog.toJson(),
      assistant_log: assistantLog.toJson(),
      route: 'send',
      is_welcome: isWelcome,
      chat_session_id: chatSessionId,
      chat_type: chatType,
      storage_mode: storageMode,
    }
  }
}

/** A piece of the assistant's answer while it is being written; the last one holds the whole. */
export class ChatReceiveTypingMsg {
  static readonly typeName = 'ChatReceiveTypingMsg'
  context = ''
  chatLogUuid = 0
  isEnd = false

  static fromJson({ context, chat_log_uuid, is_end }: JsonMap) {
    return Object.assign(new ChatReceiveTypingMsg(), {
      context: toText(context) ?? '',
      chatLogUuid: toInteger(chat_log_uuid) ?? 0,
      isEnd: toBoolean(is_end) ?? false,
    })
  }
}

/** The conversation that the server has opened for a first question. */
export class ChatSessionResponse {
  static readonly typeName = 'ChatSessionResponse'
  session?: DbChatSession
  botProfile?: DbBotProfile

  static fromJson({ session, bot_profile }: JsonMap) {
    return Object.assign(new ChatSessionResponse(), {
      session: toModel(session, (json) => DbChatSession.fromJson(json)),
      botProfile: toModel(bot_profile, DbBotProfile.fromJson),
    })
  }
}

for (const type of [ChatMessage, ChatReceiveTypingMsg, ChatSessionResponse]) registerType(type)
