import { clock } from '#app/base/clock.ts'
import { eventBus } from '#app/base/events.ts'
import { Lifetime, type Cancel } from '#app/base/lifetime.ts'
import { debugLog } from '#app/base/log.ts'
import { isLogin } from '#app/base/login.ts'
import { millisecondsBetween, now } from '#app/base/time.ts'
import { ServerEvent, ServerEventType } from '#app/data/app-events/server-event.ts'
import { collectionNamed } from '#app/store/collection.ts'
import type { Change } from '#app/store/protocol.ts'
import { syncTables, type SyncTable } from '#protocol/synced-tables.ts'
import { isDataSyncOn, readDataVersion } from './data-state.ts'
import { downloadChanges } from './download.ts'
import { hasDue, nextDueTime } from './due-rows.ts'
import { fileSync } from './file-sync.ts'
import { Passes } from './passes.ts'
import { waitForRecords } from './record-wait.ts'
import { retrySetAside } from './retry-set-aside.ts'
import { uploadDue, uploadRefused } from './upload.ts'

/** The name under which the worker writes; its own changes start no pass. */
export const syncThread = 'UploadSpawn'

const period = 300_000
const betweenPhotos = 3000

/** What they hold waits for them. */
const places: SyncTable[] = ['DbAppsCalendar', 'DbCalendarUserIndex']

/** 5 seconds, 10, 20 … */
const pauseAfter = (failures: number) => Math.min(2500 * 2 ** failures, period)

/** Keeps all synced tables and the files in step with the server, for as long as its worker lives. */
export class SyncEngine extends Lifetime {
  private passes = new Passes(() => this.pass())
  private isStopped = false
  private isReady = false
  /** What the server refused may be welcome by now: at a new connection, in a calendar that has just come, or later. */
  private areRefusedDue = true
  private failures = 0
  private cancelNext: Cancel = () => {}
  private nextAt = Infinity

  start() {
    void retrySetAside()
    for (const table of syncTables) this.own(collectionNamed(table).watch((change) => this.hear(table, change)))
    this.own(clock.every(period, () => void this.syncAgain()))
    this.own(eventBus.on(ServerEvent, hearServer))
    this.own(fileSync().uploadWaiting(() => !this.isStopped && !this.passes.isRunning))
    return this.syncIfOn()
  }

  /** Ends when everything that was waiting has been sent and fetched. */
  sync() {
    return this.passes.run()
  }

  syncAllTables() {
    this.areRefusedDue = true
    return this.sync()
  }

  stopSync() {
    this.isStopped = true
  }

  /** The page knows that nothing has to come as a whole first, or that nobody can tell. */
  cancelStopSync() {
    this.isStopped = false
    this.isReady = true
    return this.sync()
  }

  private async hear(table: SyncTable, { origin, put }: Change) {
    const isPlace = places.includes(table)
    this.areRefusedDue ||= isPlace
    if (origin === syncThread) return
    if (isPlace || (await hasDue(table, put))) await this.syncIfOn()
    else await this.awaitNext()
  }

  private syncAgain() {
    this.areRefusedDue = true
    return this.syncIfOn()
  }

  private async syncIfOn() {
    if (await isDataSyncOn()) await this.sync()
  }

  private async pass() {
    if (!(await this.maySync())) return
    const begin = now()
    const isWhole = [await succeeds(downloadChanges), await succeeds(this.upload), await succeeds(fetchPhotos)]
    this.failures = isWhole.includes(false) ? this.failures + 1 : 0
    if (this.failures) this.comeBack(pauseAfter(this.failures))
    // What has become due since may have been too late for this pass.
    else await this.awaitNext(begin)
  }

  private upload = async () => {
    await this.retryRefused()
    await uploadDue()
    // A calendar that has gone up just now makes room for what was refused there.
    await this.retryRefused()
  }

  private async retryRefused() {
    if (!this.areRefusedDue) return
    this.areRefusedDue = false
    await uploadRefused()
  }

  private async awaitNext(since = now()) {
    const next = await nextDueTime(since)
    if (!next || this.failures) return
    const pause = Math.min(Math.max(millisecondsBetween(now(), next), 0) + 1, period)
    // What has become due in this very moment is no longer among them, and mustn't wait for the next one.
    if (clock.now() + pause < this.nextAt) this.comeBack(pause)
  }

  private comeBack(pause: number) {
    this.cancelNext()
    this.nextAt = clock.now() + pause
    this.cancelNext = clock.after(pause, () => {
      this.nextAt = Infinity
      void this.syncIfOn()
    })
  }

  private async maySync() {
    if (this.isStopped || !isLogin()) return false
    this.isReady ||= (await readDataVersion()) !== undefined
    return this.isReady
  }
}

const hearServer = ({ type, data }: ServerEvent) => type === ServerEventType.waitVoiceRecord && waitForRecords(data)

async function fetchPhotos() {
  while (await fileSync().syncPhotos()) await clock.sleep(betweenPhotos)
}

/** What fails doesn't keep the rest from its turn. */
async function succeeds(step: () => Promise<unknown>) {
  try {
    await step()
    return true
  } catch (error) {
    debugLog(`${step.name} failed`, { error, tag: 'sync' })
    return false
  }
}
