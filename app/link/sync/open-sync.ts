import { eventBus } from '#app/base/events.ts'
import { listenerSyncData } from '../socket/sync-data.ts'
import { WebSocketStatusChange } from '../socket/web-socket-controller.ts'
import { DataUpgrade } from './data-upgrade.ts'
import { receiveServerEvent } from './pushes.ts'
// The worker has the page tell the user what wasn't synced.
import './sync-fault.ts'
import { receiveUpdateTableResponse } from './table-updates.ts'
import { UploadSpawn } from './upload-spawn.ts'

/**
 * From now on this phone and the server are kept in step; the session must be open. What the server sends is heard
 * at once; the rest, which keeps the processor busy, begins when `later` runs it.
 */
export function openSync(later = (start: () => void) => start()) {
  listenerSyncData({ receiveServerEvent, receiveUpdateTableResponse })
  later(startSync)
}

function startSync() {
  UploadSpawn.ensureInitialized()
  const upgrade = new DataUpgrade()
  eventBus.on(WebSocketStatusChange, () => upgrade.check())
  void upgrade.check()
}
