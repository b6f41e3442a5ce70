import { clock } from '#app/base/clock.ts'
import { eventBus } from '#app/base/events.ts'
import type { Cancel } from '#app/base/lifetime.ts'
import { EventLogout } from '#app/data/app-events/event-logout.ts'
import { connectivity } from '#app/platform/connectivity.ts'
import { lifecycle } from '#app/platform/lifecycle.ts'
import { EventServerKeyLost, UserSession } from '../session/user-session.ts'
import { QNWebSocketStatus } from '../socket/socket-messages.ts'
import { WebSocketStatusChange } from '../socket/web-socket-controller.ts'
import { boostrap } from './boostrap.ts'

const mostRetries = 10
const suspiciousFailures = 3
const patience = 5000

/** Sees to it that each run of the app greets the server once, and again when the server has a new key. */
class ServerContact {
  private running?: Promise<void>
  private cancelRetry?: Cancel
  private retries = 0
  private isWanted = false
  private brokenLinks = 0

  /** Ends when the server has answered or the attempt has failed; a failure is tried again later. */
  async request() {
    this.isWanted = true
    if (!UserSession.instance.boostrupComplated) await (this.running ??= this.run())
  }

  /** Tries again later, at most ten times in a row. */
  startTimerRequest(delay = 30_000) {
    if (this.cancelRetry || this.retries === mostRetries) return
    this.retries++
    this.cancelRetry = clock.after(delay, () => {
      this.cancelRetry = undefined
      if (lifecycle.value !== 'paused') void this.request()
    })
  }

  follow() {
    eventBus.on(EventLogout, () => void this.sayGoodbye())
    eventBus.on(EventServerKeyLost, () => this.startTimerRequest())
    eventBus.on(WebSocketStatusChange, ({ status }) => this.hearLink(status))
    lifecycle.onChange((state) => state === 'resumed' && this.startAnew())
    connectivity.onChange((isOnline) => isOnline && this.startAnew())
  }

  /** A link that fails again and again may have been refused. The greeting tells whether the session still stands. */
  private hearLink(status: QNWebSocketStatus) {
    if (status === QNWebSocketStatus.connected) this.brokenLinks = 0
    if (status !== QNWebSocketStatus.disconnected || !UserSession.instance.isLogin) return
    if (++this.brokenLinks % suspiciousFailures === 0 && UserSession.instance.boostrupComplated) void boostrap()
  }

  /** Greeted without a session, the server ends the one it has. */
  private async sayGoodbye() {
    await this.running
    UserSession.instance.set({ boostrupComplated: false })
    this.startAnew()
  }

  private startAnew() {
    if (!this.isWanted || UserSession.instance.boostrupComplated) return
    this.cancelRetry?.()
    this.cancelRetry = undefined
    this.retries = 0
    void this.request()
  }

  private async run() {
    // On a slow line nobody would ever get through in the same short time.
    const retryAfter = await boostrap(patience * (this.retries + 1))
    this.running = undefined
    if (retryAfter === undefined) this.retries = 0
    else this.startTimerRequest(retryAfter)
  }
}

export const serverContact = new ServerContact()
