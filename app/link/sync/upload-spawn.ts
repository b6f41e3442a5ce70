/*
 * Keeps at most one sync worker in step with the session. Session changes and commands are
 * forwarded to the running worker, and follow then decides whether one should start or stop. A
 * worker that dies is replaced after a pause, and the stop state kept here is handed to its
 * successor.
 */
import { clock } from '#app/base/clock.ts'
import { eventBus } from '#app/base/events.ts'
import type { Cancel } from '#app/base/lifetime.ts'
import { debugLog } from '#app/base/log.ts'
import { hearThread } from '#app/base/thread.ts'
import { connection } from '#app/store/connection.ts'
import { followSession } from '../session/follow-session.ts'
import { UserSession } from '../session/user-session.ts'
import { makeSyncWorker, type SyncWorker } from './sync-worker.ts'
import { UploadIsolateMessage, UploadIsolateMessageType } from './upload-isolate-message.ts'

const restartPause = 5000

/** The page's side of the sync worker, which lives while a user is logged in and the socket connected. */
export class UploadSpawn {
  private static current?: UploadSpawn
  private worker?: SyncWorker
  private cancelRestart?: Cancel
  /** Outlives the worker: the next one must keep still, too. */
  private isStopped = false

  static ensureInitialized() {
    return (this.current ??= new UploadSpawn())
  }

  private constructor() {
    followSession((session) => {
      // A worker started by the follow below misses this message, but start sends it the session
      // itself.
      this.worker?.postMessage({ session }, [])
      this.follow()
    })
    eventBus.on(UploadIsolateMessage, ({ type }) => this.command(type))
    this.follow()
  }

  /**
   * A pending restart counts like a worker; otherwise any session change would cut the pause
   * short.
   */
  private follow() {
    const { isLogin, networkStatus } = UserSession.instance
    if (!isLogin || !networkStatus) this.stop()
    else if (!this.worker && !this.cancelRestart) this.start()
  }

  private start() {
    const worker = makeSyncWorker()
    this.worker = worker
    worker.onmessage = ({ data }) => hearThread(data)
    // A late error from a worker already replaced must not end its successor.
    worker.onerror = ({ message }) => worker === this.worker && this.startAgain(message)
    const database = connection().connect()
    // The connection is transferred, not copied, so each start needs a new one.
    worker.postMessage({ session: UserSession.instance.toJson(), database }, [database])
    if (this.isStopped) worker.postMessage({ command: UploadIsolateMessageType.stopSync }, [])
  }

  /**
   * Cancels the timer too, so a logout during the pause brings no worker back.
   */
  private stop() {
    this.cancelRestart?.()
    this.cancelRestart = undefined
    this.worker?.terminate()
    this.worker = undefined
  }

  private startAgain(reason: string) {
    debugLog('The sync worker has died', { error: reason, tag: 'sync' })
    // Must come before the new timer is set, since stop would cancel it.
    this.stop()
    this.cancelRestart = clock.after(restartPause, () => {
      // Cleared first, or follow would still see a restart pending and start nothing.
      this.cancelRestart = undefined
      this.follow()
    })
  }

  /**
   * Without a worker only the stop state is remembered; other commands are dropped.
   */
  private command(command: UploadIsolateMessageType) {
    if (command === UploadIsolateMessageType.stopSync) this.isStopped = true
    if (command === UploadIsolateMessageType.cancelStopSync) this.isStopped = false
    this.worker?.postMessage({ command }, [])
  }
}
