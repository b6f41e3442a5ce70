import { toInteger, toModels, type JsonMap } from '#app/base/json.ts'
import type { WallTime } from '#app/base/time.ts'
import { find, registerType } from '#app/base/types.ts'
import { DbMessages } from '#app/data/messages/db-messages.ts'
import { DbUser } from '#app/data/user/db-user.ts'

/** Asks for the messages that came after the newest one on this phone. */
export class ReqUnreadMessage {
  static readonly typeName = 'ReqUnreadMessage'
  userId = 0
  lastTime?: WallTime
  /** The server's id of that message. */
  lastId?: number

  static of(values: Partial<ReqUnreadMessage>) {
    return Object.assign(new ReqUnreadMessage(), values)
  }

  /** What isn't set is left out. */
  toJson(): JsonMap {
    return { user_id: this.userId, last_time: this.lastTime, last_id: this.lastId }
  }
}

/** The answer. Whoever shows messages reads them from their collection, where they arrive as pushed rows. */
export class RespUnreadMessageList {
  static readonly typeName = 'RespUnreadMessageList'
  messages: DbMessages[] = []
  count?: number
  /** Whom they come from. */
  users?: DbUser[]

  static fromJson({ messages, count, users }: JsonMap) {
    return Object.assign(new RespUnreadMessageList(), {
      messages: toModels(messages, (json) => DbMessages.fromJson(json)),
      count: toInteger(count),
      users: users ? toModels(users, (json) => DbUser.fromJson(json)) : undefined,
    })
  }
}

/** The server has a new message. */
export class ResponseUnreadMessage {
  static readonly typeName = 'ResponseUnreadMessage'
  message?: DbMessages

  static fromJson(json: JsonMap) {
    return Object.assign(new ResponseUnreadMessage(), { message: find(json, DbMessages, { key: 'message' }) })
  }
}

for (const type of [ReqUnreadMessage, RespUnreadMessageList, ResponseUnreadMessage]) registerType(type)
