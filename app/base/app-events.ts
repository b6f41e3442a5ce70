import { toEnum, type EnumOf } from './enums.ts'
import type { JsonMap } from './json.ts'
import { registerType } from './types.ts'

export class EventLogin {}

export class EventLogout {}

export class EventBoostrupComplated {}

export class EventTheme {}

export class EventAppCalendarCreate {}

export class HomeLoaddingCompleted {}

export class UserChatSessionEvent {}

export class EventMenstruationUpdate {}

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

export const NetworkStatusEventType = { progress: 'progress', start: 'start', end: 'end' } as const
export type NetworkStatusEventType = EnumOf<typeof NetworkStatusEventType>

export class NetworkStatusEvent {
  readonly type: NetworkStatusEventType

  constructor(type: NetworkStatusEventType) {
    this.type = type
  }
}

/** The sync state of a record changed. */
export class EventTaskSyncState<Row extends object = object> {
  readonly data: Row

  constructor(data: Row) {
    this.data = data
  }
}

/** Another calendar was chosen; `member` is the user's membership in it. */
export class EventSwitchCalendar<Member extends object = object> {
  readonly member: Member

  constructor(member: Member) {
    this.member = member
  }
}
