/*
 * Wraps the user in a registered request and sends it over the business socket, along with the
 * main calendar's remote id if there is one.
 */
import type { JsonMap } from '#app/base/json.ts'
import { registerType } from '#app/base/types.ts'
import type { DbUser } from '#app/data/user/db-user.ts'
import { WebSocketController } from '#app/link/socket/web-socket-controller.ts'
import { getMainCalendar } from '../calendars/user-calendars.ts'
import { canSendProfile } from './send-profile.ts'

class ReqGuidChangeUserProfile {
  static readonly typeName = 'ReqGuidChangeUserProfile'
  private readonly user: DbUser

  constructor(user: DbUser) {
    this.user = user
  }

  /**
   * The user is read when the request is turned into JSON, not when it is made.
   */
  toJson(): JsonMap {
    const { userName = '', attribute } = this.user
    return { user_name: userName, attribute }
  }
}
registerType(ReqGuidChangeUserProfile)

/** Sends what a new user has said of himself. What doesn't arrive goes with his next changes. */
export function sendFirstAnswers(user: DbUser) {
  // Nothing is queued here; the user simply keeps his unsent changes.
  if (!canSendProfile()) return
  WebSocketController.businessInstance.send(new ReqGuidChangeUserProfile(user), { calendarId: getMainCalendar()?.remoteId })
}
