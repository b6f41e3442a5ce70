/*
 * Checks the life of the sync worker with fake workers, a manual clock and a local store. Session
 * changes drive it, and after each one the test reads which of the workers made so far still run.
 */
import { expect, test } from 'vitest'
import { setClock } from '#app/base/clock.ts'
import { ManualClock } from '#app/base/manual-clock.ts'
import { openLocalStore } from '#app/store/local-store.ts'
import { UserSession } from '../session/user-session.ts'
import { setSyncWorker, type SyncOrder, type SyncWorker } from './sync-worker.ts'
import { sendToUploadIsolateMessage, UploadIsolateMessage } from './upload-isolate-message.ts'
import { UploadSpawn } from './upload-spawn.ts'

class FakeWorker implements SyncWorker {
  onmessage: SyncWorker['onmessage'] = null
  onerror: SyncWorker['onerror'] = null
  orders: SyncOrder[] = []
  isRunning = true

  /**
   * Records the order alone; the list of transferred objects is ignored.
   */
  postMessage = (order: SyncOrder) => void this.orders.push(order)
  terminate = () => void (this.isRunning = false)
}

test('one worker lives while the socket is connected; one that dies gets a successor that knows its orders', async () => {
  const clock = new ManualClock('2024-03-05T08:00')
  setClock(clock)
  await openLocalStore()
  const workers: FakeWorker[] = []
  // push returns the new length, so the first worker is found at 1 - 1 = 0.
  setSyncWorker(() => workers[workers.push(new FakeWorker()) - 1]!)
  const tell = async (change: object) => {
    UserSession.instance.set(change)
    // Lets due timers and pending promises finish before the workers are looked at.
    await clock.advance(0)
    await new Promise(setImmediate)
    return workers.map(({ isRunning }) => isRunning)
  }
  UploadSpawn.ensureInitialized()
  expect(await tell({ sessionId: 's', userId: 5 })).toEqual([])
  expect(await tell({ networkStatus: true })).toEqual([true])
  expect(await tell({ networkStatus: true })).toEqual([true])
  expect(workers[0]!.orders[0]).toMatchObject({ session: { networkStatus: true, userId: 5 } })

  sendToUploadIsolateMessage(new UploadIsolateMessage('stopSync'))
  workers[0]!.onerror!({ message: 'out of memory' } as ErrorEvent)
  // Still a single entry: during the pause a session change starts no successor.
  expect(await tell({})).toEqual([false])
  // Matches the restart pause in full; a shorter advance would leave workers[1] undefined.
  await clock.advance(5000)
  expect(workers[1]!.orders).toContainEqual({ command: 'stopSync' })

  // Two entries, both false: the disconnect ended the successor and made no third worker.
  expect(await tell({ networkStatus: false })).toEqual([false, false])
})
