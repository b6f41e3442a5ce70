/*
 * Runs `StorageController` on a local store, with the calendar, the reconnecting and the progress
 * display replaced. Each test chooses or acts as the page would, then compares the newest notice,
 * the upload orders or the counts. Orders are caught from the event bus in `ordered`, which starts
 * empty for each test.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { eventBus } from '#app/base/events.ts'
import { DbAppsCalendar } from '#app/data/calendar/db-apps-calendar.ts'
import { DbMenstruation } from '#app/data/menstruation/db-menstruation.ts'
import type { StorageMode } from '#app/data/record/storage-mode.ts'
import { make } from '#app/kit/controller.ts'
import { notices } from '#app/kit/feedback/snackbar.ts'
import { setComputeWorker } from '#app/link/compute/compute.ts'
import { LocalWorker } from '#app/link/compute/local-worker.ts'
import { WebSocketController } from '#app/link/socket/web-socket-controller.ts'
import { UploadIsolateMessage } from '#app/link/sync/upload-isolate-message.ts'
import { files, folders } from '#app/platform/files.ts'
import { openLocalStore } from '#app/store/local-store.ts'
import { StorageController } from './storage-controller.ts'

// The work still runs and its promise is handed back, only without any progress display.
vi.mock('#app/kit/feedback/progress.ts', () => ({ atWork: (work: () => unknown) => work() }))

let controller: StorageController
let ordered: string[]

beforeEach(async () => {
  await openLocalStore()
  const calendar = DbAppsCalendar.of({ uuid: 7 })
  // Has to come before `make`, since `onInit` reads the calendar's uuid for its queries.
  vi.spyOn(StorageController.prototype, 'currentCalendar', 'get').mockReturnValue(calendar)
  vi.spyOn(WebSocketController.businessInstance, 'requestReconnect').mockReturnValue(undefined)
  controller = make(StorageController)
  ordered = []
  // Owned by the controller, so closing it after the test also ends this listener.
  controller.own(eventBus.on(UploadIsolateMessage, ({ type }) => ordered.push(type)))
})
afterEach(() => controller.close())

// The last case is connected and still refused: `syncNow` checks the mode before it looks at the
// socket.
test.each<[StorageMode, WebSocketController['status'], string, string[]]>([
  ['cloud', 'connected', '正在同步数据，已经开始同步数据...', ['syncAllTables']],
  ['cloud', 'disconnected', '无法连接到服务器，系统将在网络恢复后自动同步数据', []],
  ['smart', 'connected', '只有云同步模式下才能同步数据', []],
])('a forced sync in the mode "%s" while %s says what happens: %s', async (mode, status, message, orders) => {
  await controller.choose(mode)
  WebSocketController.businessInstance.status = status
  controller.syncNow()
  await vi.waitFor(() => expect([notices.at(-1)?.message, ordered]).toEqual([message, orders]))
})

test('entries that could not be moved are offered again', async () => {
  await DbMenstruation.of({ uuid: 1, calendarUuid: 7, storageMode: 'local' }).save({ isSync: false })
  await controller.choose('cloud')
  await vi.waitFor(() => expect(controller.offered).toBe(1))
  // The move fails here, `tryToStore` takes the error, and the recount still finds the one local
  // entry.
  setComputeWorker(() => {
    throw new Error('No worker')
  })
  await controller.moveToCloud()
  expect(controller.offered).toBe(1)
  // With a working worker the same call succeeds, which also shows that the failed one has reset
  // `isMoving`.
  setComputeWorker(() => new LocalWorker())
  await controller.moveToCloud()
  expect(controller.offered).toBe(0)
})

test('clearing the cache costs no photo, and the size is what is left', async () => {
  const photo = `${folders.photo}/5-57.jpg`
  await files.write(photo, new Blob(['a photo']))
  await files.write(`${folders.cacheThumbnail}/5-57-7-100`, new Blob(['small']))
  await controller.clearCache()
  expect(await (await files.read(photo))?.text()).toBe('a photo')
  // The 7 bytes are those of “a photo”; the 5 of “small” went with the thumbnails. `clearCache`
  // waits for `measure`, so the size is already new here.
  expect([controller.cacheSize, notices.at(-1)?.title]).toEqual([7, '清除成功'])
})
