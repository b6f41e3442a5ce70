import { toInteger, type JsonMap } from '#app/base/json.ts'
import { registerType } from '#app/base/types.ts'

/** Opens the conversation of a session, which has this server id. */
export class ChatStartRequest {
  static readonly typeName: string = 'ChatStartRequest'
  chatSessionId = 0

  static fromJson<T extends ChatStartRequest>(this: new () => T, json: JsonMap): T {
    return Object.assign(new this(), { chatSessionId: toInteger(json.chat_session_id) ?? 0 })
  }
}

/** Calls the user to it, as on a telephone. */
export class PhoneCallRequest extends ChatStartRequest {
  static override readonly typeName = 'PhoneCallRequest'
}

for (const type of [ChatStartRequest, PhoneCallRequest]) registerType(type)
