import type { EnumOf } from '#app/base/enums.ts'
import { eventBus } from '#app/base/events.ts'

export const UploadIsolateMessageType = {
  /** Sends again what the server refused, and then everything that waits. */
  syncAllTables: 'syncAllTables',
  stopSync: 'stopSync',
  cancelStopSync: 'cancelStopSync',
  /** A joined calendar comes with the user's other changes; this only asks for them at once. */
  downloadCalendarAllDatabase: 'downloadCalendarAllDatabase',
} as const
export type UploadIsolateMessageType = EnumOf<typeof UploadIsolateMessageType>

/** A command to the sync worker. */
export class UploadIsolateMessage {
  readonly type: UploadIsolateMessageType
  readonly data: unknown

  constructor(type: UploadIsolateMessageType, data?: unknown) {
    this.type = type
    this.data = data
  }
}

export const sendToUploadIsolateMessage = (command: UploadIsolateMessage) => eventBus.fire(command)
