/*
 * Keeps the server informed of this phone's push registration id. Start checks once and again on
 * login and on completion of the session's start; each check reads the id from the platform, notes
 * it in the session and reports it if the server has another. The session's serverPushId is the
 * memory that keeps an id from being reported twice.
 */
import { eventBus } from '#app/base/events.ts'
import { debugLog } from '#app/base/log.ts'
import { EventBoostrupComplated } from '#app/data/app-events/event-boostrup-complated.ts'
import { EventLogin } from '#app/data/app-events/event-login.ts'
import { UserProvider } from '#app/link/http/user-provider.ts'
import { UserSession } from '#app/link/session/user-session.ts'
import { permissions, type PermissionStatus } from '#app/platform/permissions.ts'
import { push } from '#app/platform/push.ts'

/** Lets the server address this phone, also while the app is closed. */
export class JpushService {
  static readonly instance = new JpushService()

  /** From now on the server learns the phone's registration whenever it has another. */
  start() {
    // Either event may be the one that fulfils the last condition for reporting, so both lead to
    // the same check.
    for (const type of [EventBoostrupComplated, EventLogin]) eventBus.on(type, () => this.checkRegistrationId())
    return this.checkRegistrationId()
  }

  async requestPermission(): Promise<PermissionStatus> {
    const status = await permissions.status('notifications')
    // Asks the user only when the status is 'denied'; other answers are passed on as they are.
    return status === 'denied' ? permissions.request('notifications') : status
  }

  private async checkRegistrationId() {
    try {
      await this.reportRegistrationId(await push.registrationId())
    } catch (error) {
      debugLog('获取JpushId失败', { error, tag: 'JpushService' })
    }
  }

  private async reportRegistrationId(jpushId: string) {
    const session = UserSession.instance
    session.set({ jpushId })
    // An empty id counts as known, so it is never reported.
    const isKnown = jpushId === '' || jpushId === session.serverPushId
    if (isKnown || !session.isLogin || !session.boostrupComplated) return
    // Set before the call is awaited, so a second event arriving meanwhile finds the id known.
    session.set({ serverPushId: jpushId })
    await UserProvider.instance.updateJpushId(jpushId)
  }
}
