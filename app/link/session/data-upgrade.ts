import { clock } from '#app/base/clock.ts'
import type { EnumOf } from '#app/base/enums.ts'
import { eventBus } from '#app/base/events.ts'
import { debugLog } from '#app/base/log.ts'
import { RequestCheckDataUpgrade, ResponseDataUpgrade } from '../socket/messages/data-upgrade.ts'
import { WebSocketController, WebSocketStatusChange } from '../socket/web-socket-controller.ts'
import { UserSession } from './user-session.ts'

export const UpgradeAction = { done: 'done', download: 'download', error: 'error' } as const
export type UpgradeAction = EnumOf<typeof UpgradeAction>

/** How the download of all of a user's data goes on. */
export class EventUpgradeDataUpgrade {
  readonly action: UpgradeAction

  constructor(action: UpgradeAction) {
    this.action = action
  }
}

/** What the sync does for this. Without a stored version it doesn't begin. */
export interface DataUpgrader {
  readVersion(userId: number): Promise<number | undefined>
  storeVersion(userId: number, version: number): Promise<unknown>
  /** Downloads the package and stores its rows; false when it was broken. */
  upgrade(reply: ResponseDataUpgrade): Promise<boolean>
  stopSync(): unknown
  /** Goes on, with a pass at once. */
  cancelStopSync(): unknown
}

const pause = 30_000

/** Asks at every connection whether this user's data must come as a whole, until the server has answered. */
export class DataVersionCheck {
  private readonly sync: DataUpgrader
  private isRunning = false

  constructor(sync: DataUpgrader) {
    this.sync = sync
    eventBus.on(WebSocketStatusChange, () => this.run())
  }

  async run() {
    if (this.isRunning) return
    this.isRunning = true
    while (isReachable() && !(await this.check())) await Promise.race([clock.sleep(pause), nextStatus()])
    this.isRunning = false
  }

  /** Whether the server has answered; a broken download waits for the next connection. */
  private async check() {
    const { userId } = UserSession.instance
    try {
      const version = (await this.sync.readVersion(userId)) ?? 0
      const request = new RequestCheckDataUpgrade(version, UserSession.instance.appVersion)
      const answer = WebSocketController.businessInstance.sendAsync(request, ResponseDataUpgrade)
      const reply = await Promise.race([answer, nextStatus()])
      if (!(reply instanceof ResponseDataUpgrade)) return false
      await this.take(reply, userId)
      return true
    } catch (error) {
      debugLog('The data version could not be checked', { error, tag: 'sync' })
      return false
    }
  }

  private async take(reply: ResponseDataUpgrade, userId: number) {
    const isUpToDate = reply.url === '' || (await this.download(reply))
    if (isUpToDate && reply.newVersion) await this.sync.storeVersion(userId, reply.newVersion)
    await this.sync.cancelStopSync()
  }

  private async download(reply: ResponseDataUpgrade) {
    const tell = (action: UpgradeAction) => eventBus.fire(new EventUpgradeDataUpgrade(action))
    tell(UpgradeAction.download)
    await this.sync.stopSync()
    const isDone = await this.sync.upgrade(reply).catch((error) => {
      debugLog('The data could not be downloaded', { error, tag: 'sync' })
      return false
    })
    tell(isDone ? UpgradeAction.done : UpgradeAction.error)
    return isDone
  }
}

const isReachable = () => UserSession.instance.isLogin && WebSocketController.businessInstance.isConnected

const nextStatus = () => new Promise<void>((done) => eventBus.once(WebSocketStatusChange, () => done()))
