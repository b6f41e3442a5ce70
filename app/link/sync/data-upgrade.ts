import type { EnumOf } from '#app/base/enums.ts'
import { clock } from '#app/base/clock.ts'
import { eventBus } from '#app/base/events.ts'
import type { Cancel } from '#app/base/lifetime.ts'
import { debugLog } from '#app/base/log.ts'
import { compute } from '../compute/compute.ts'
import { UserSession } from '../session/user-session.ts'
import { RequestCheckDataUpgrade, ResponseDataUpgrade } from '../socket/messages/data-upgrade.ts'
import { WebSocketController } from '../socket/web-socket-controller.ts'
import { readDataVersion, storeDataVersion } from './data-state.ts'
import { UpgradeIsarDatabase } from './upgrade-isar-database.ts'
import { sendToUploadIsolateMessage, UploadIsolateMessage, UploadIsolateMessageType } from './upload-isolate-message.ts'

export const UpgradeAction = { done: 'done', download: 'download', error: 'error' } as const
export type UpgradeAction = EnumOf<typeof UpgradeAction>

/** How the download of all the user's data goes. */
export class EventUpgradeDataUpgrade {
  readonly action: UpgradeAction

  constructor(action: UpgradeAction) {
    this.action = action
  }
}

const [shortestPause, longestPause] = [30_000, 600_000]

/**
 * Asks the server at each connection whether this phone must get all of its user's data anew. Without an answer the
 * phone goes on with single changes, and the question is repeated.
 */
export class DataUpgrade {
  private running?: Promise<void>
  private cancelRetry?: Cancel
  private pause = shortestPause

  /** Does nothing without a connected user, or while an answer is awaited. */
  async check() {
    const { isLogin, networkStatus } = UserSession.instance
    this.cancelRetry?.()
    if (isLogin && networkStatus) await (this.running ??= this.run())
  }

  private async run() {
    const { appVersion } = UserSession.instance
    let isFirst = false
    try {
      const known = await readDataVersion()
      isFirst = known === undefined
      const request = new RequestCheckDataUpgrade(known ?? 0, appVersion)
      const answer = await WebSocketController.businessInstance.sendAsync(request, ResponseDataUpgrade)
      if (!answer) throw new Error('No answer came')
      if (answer.url) await this.download(answer)
      if (known !== answer.newVersion) await (await import('./lost-rows.ts')).offerLostRows()
      if (answer.newVersion) await storeDataVersion(answer.newVersion)
      this.pause = shortestPause
    } catch (error) {
      debugLog('The version of the data is unknown', { error, tag: 'sync' })
      this.cancelRetry = clock.after(this.pause, () => void this.check())
      this.pause = Math.min(this.pause * 2, longestPause)
    } finally {
      // A new phone syncs nothing before.
      if (isFirst) command(UploadIsolateMessageType.cancelStopSync)
      this.running = undefined
    }
  }

  /** The sync keeps still meanwhile: it goes on from where the package ends. */
  private async download(answer: ResponseDataUpgrade) {
    command(UploadIsolateMessageType.stopSync)
    eventBus.fire(new EventUpgradeDataUpgrade(UpgradeAction.download))
    try {
      await compute(UpgradeIsarDatabase.of(answer.url), { isGlobalDispatch: true })
      eventBus.fire(new EventUpgradeDataUpgrade(UpgradeAction.done))
    } catch (error) {
      eventBus.fire(new EventUpgradeDataUpgrade(UpgradeAction.error))
      throw error
    } finally {
      command(UploadIsolateMessageType.cancelStopSync)
    }
  }
}

const command = (type: UploadIsolateMessageType) => sendToUploadIsolateMessage(new UploadIsolateMessage(type))
