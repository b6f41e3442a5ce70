import { toEnum, type EnumOf } from '#app/base/enums.ts'
import type { JsonMap } from '#app/base/json.ts'
import { registerType } from '#app/base/types.ts'

export const ServerEventType = {
  none: 'none',
  waitVoiceRecord: 'wait_voice_record',
  newUnreadMessageCount: 'new_unread_message_count',
} as const
export type ServerEventType = EnumOf<typeof ServerEventType>

/** News that the server put into the header of a reply; `data` is an unread count or the text of waiting rows. */
export class ServerEvent {
  static readonly typeName = 'ServerEvent'
  readonly type: ServerEventType
  readonly data: unknown

  constructor(type: ServerEventType, data: unknown) {
    this.type = type
    this.data = data
  }

  static fromJson({ type, data }: JsonMap) {
    return new ServerEvent(toEnum(type, ServerEventType) ?? ServerEventType.none, data)
  }
}

registerType(ServerEvent)
