import { toBoolean, toInteger, toText, type JsonMap } from '#app/base/json.ts'
import { registerType } from '#app/base/types.ts'

/** Starts the live chat of a session, which has this server id. */
export class ChatStartRequest {
  static readonly typeName: string = 'ChatStartRequest'
  chatSessionId: number

  constructor(chatSessionId = 0) {
    this.chatSessionId = chatSessionId
  }

  static fromJson<T extends ChatStartRequest>(this: new (id?: number) => T, json: JsonMap) {
    return new this(toInteger(json.chat_session_id))
  }

  toJson(): JsonMap {
    return { chat_session_id: this.chatSessionId }
  }
}

/** The same for a voice call. */
export class PhoneCallRequest extends ChatStartRequest {
  static override readonly typeName = 'PhoneCallRequest'
}

/** A piece of the assistant's answer while it is being written. */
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

for (const type of [ChatStartRequest, PhoneCallRequest, ChatReceiveTypingMsg]) registerType(type)
