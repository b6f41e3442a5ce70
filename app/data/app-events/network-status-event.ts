/*
 * Carries one of three phases as plain text, given when the event is made and read-only
 * afterwards.
 */
import type { EnumOf } from '#app/base/enums.ts'

export const NetworkStatusEventType = { progress: 'progress', start: 'start', end: 'end' } as const
export type NetworkStatusEventType = EnumOf<typeof NetworkStatusEventType>

export class NetworkStatusEvent {
  readonly type: NetworkStatusEventType

  constructor(type: NetworkStatusEventType) {
    this.type = type
  }
}
