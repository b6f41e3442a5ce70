/*
 * Runs the sync engine inside the worker, driven by the page's messages. A session order updates
 * the user session, and one that also brings a database port opens the store and then starts the
 * engine; commands go straight to that same engine.
 */
import { temporalReady } from '#app/base/temporal.ts'
import { enterWorker, type ThreadMessage } from '#app/base/thread.ts'
import { openStorePort } from '#app/store/open.ts'
import { UserSession } from '../session/user-session.ts'
import { SyncEngine, syncThread } from './sync-engine.ts'
import type { SyncOrder } from './sync-worker.ts'
import { UploadIsolateMessageType } from './upload-isolate-message.ts'

interface Scope {
  onmessage: ((event: MessageEvent<SyncOrder>) => void) | null
  postMessage(message: ThreadMessage): void
}

/** The whole life of the sync worker. */
export function serveSync(scope: Scope) {
  enterWorker(syncThread, scope)
  const engine = new SyncEngine()
  scope.onmessage = ({ data }) => {
    if ('command' in data) return void obey(engine, data.command)
    UserSession.instance.fromJson(data.session)
    if (data.database) open(engine, data.database).catch(die)
  }
}

async function open(engine: SyncEngine, database: MessagePort) {
  await temporalReady
  await openStorePort(database, syncThread)
  await engine.start()
}

/** The page hears of it and starts another worker. */
const die = (error: unknown) =>
  queueMicrotask(() => {
    // Thrown from a microtask, the error belongs to no promise and so reaches the worker's error
    // event instead of ending as an unhandled rejection.
    throw error
  })

function obey(engine: SyncEngine, command: UploadIsolateMessageType) {
  switch (command) {
    case UploadIsolateMessageType.syncAllTables:
      return engine.syncAllTables()
    case UploadIsolateMessageType.stopSync:
      return engine.stopSync()
    case UploadIsolateMessageType.cancelStopSync:
      return engine.cancelStopSync()
    case UploadIsolateMessageType.downloadCalendarAllDatabase:
      // Unlike syncAllTables this doesn't make refused rows due again.
      return engine.sync()
  }
}
