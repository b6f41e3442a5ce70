/*
 * Drives a record's trip without a server or real waiting: a manual clock runs the timers, the
 * socket's send is mocked, and progress messages are handed straight to the listeners. Each test
 * begins with a record already marked as requested and sent; it lets time pass, speaks as the
 * server or calls the trip itself, then reads the outcome from the record.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { setClock } from '#app/base/clock.ts'
import { ManualClock } from '#app/base/manual-clock.ts'
import { DbAppsCalendar } from '#app/data/calendar/db-apps-calendar.ts'
import { DbMenstruation } from '#app/data/menstruation/db-menstruation.ts'
import { GptAnalyzeResults } from '#app/data/menstruation/gpt-analyze-results.ts'
import { EventReceiveProgress } from '#app/link/socket/messages/event-receive-progress.ts'
import { WebSocketErrorResponse } from '#app/link/socket/messages/web-socket-error-response.ts'
import { WebSocketController } from '#app/link/socket/web-socket-controller.ts'
import { mergePushed } from '#app/link/sync/pushes.ts'
import { openLocalStore } from '#app/store/local-store.ts'
import { openMirrors } from '#app/store/mirror.ts'
import { SayContextError } from './requests.ts'
import { Trip } from './trip.ts'

const minute = 60_000
const socket = WebSocketController.businessInstance
let clock: ManualClock
let record: DbMenstruation

beforeEach(async () => {
  // The clock must be replaced before the trip is sent, since sending starts its first timer.
  setClock((clock = new ManualClock('2024-03-10T20:00')))
  await openLocalStore()
  vi.spyOn(socket, 'send').mockReturnValue({ token: 1, request: '', body: '' })
  record = DbMenstruation.of({ formName: 'voice_record' })
  await record.setIsRequesting(true)
  new Trip(record).send({})
})

/**
 * The uuid must be the record's, or the trip ignores the message.
 */
const tell = (text: string, isError = false) =>
  socket.notifyListeners(EventReceiveProgress.of({ uuid: record.uuid, text, isError }))

// "R:" tells the trip that the server has the record. After 30 seconds of silence it only waits,
// so it no longer counts as underway, but its listeners stay and later pieces are still added.
test('an answer that was long in coming is written all the same, and held up no edit', async () => {
  tell('R:')
  await clock.advance(minute)
  expect(Trip.isUnderway(record)).toBe(false)
  tell('你好')
  await clock.advance(minute)
  tell('，小雨')
  expect(record.analyzeResults?.context).toBe('你好，小雨')
})

// "T:" starts a new paragraph, an error never reaches the reply, and after "D:" even "！" is
// dropped.
test('the answer is what came piece by piece, not what went wrong, nor the end that says all once more', () => {
  for (const text of ['R:', '你好', 'T:小雨']) tell(text)
  tell('出错了', true)
  for (const text of ['D:你好，小雨', '！']) tell(text)
  expect(record.analyzeResults?.context).toBe('你好\n\n小雨')
})

// The number is the minute by whose end the record is released. Silence costs 30 seconds; after
// "R:" another 300 follow, 330 in all, so it is still held at five minutes and free at six. A
// finished answer already in the row spares that second wait.
test.each<[string, () => void, number]>([
  ['has not taken', () => {}, 1],
  ['took, but nobody answered', () => tell('R:'), 6],
  ['took, and read again for another phone', () => {
    tell('R:')
    record.setAttrObj(GptAnalyzeResults.fromJson({ Context: '你好', isProgress: false }))
  }, 1],
])('a record that the server %s goes to the uploader', async (_, happen, minutes) => {
  happen()
  await clock.advance((minutes - 1) * minute)
  expect(record.isPermanentSync).toBe(true)
  await clock.advance(minute)
  // The timer starts the release but doesn't await it, so the result has to be polled for.
  await vi.waitFor(() => expect(record).toMatchObject({ isPermanentSync: false, isSync: false }))
})

test('a private record that the assistant could not read has no sync error, and is not offered again by itself', async () => {
  record.storageMode = 'smart'
  await Trip.of(record.uuid)!.refuse('助手很忙')
  expect(record).toMatchObject({ isError: false, isSync: false, failure: '助手很忙', isForReading: false })
  expect(record.isRetryRequest()).toBe(true)
})

// With the row synced and its answer finished, the refusal turns into a plain turning back, and
// the reason is never written.
test('a failure that comes late says nothing of what another phone has written since', async () => {
  record.isSync = true
  record.setAttrObj(GptAnalyzeResults.fromJson({ Context: '你好', isProgress: false }))
  await Trip.of(record.uuid)!.hearAnswer(new WebSocketErrorResponse({ error: '助手很忙', data: new SayContextError() }))
  expect(record.failure).toBeUndefined()
})

test('a record is sent under the number that its calendar has now, and takes over the one that the server gives it later', async () => {
  await DbAppsCalendar.of({ uuid: 5, remoteId: 24 }).save()
  // The mirrors are opened after the calendar is saved, and before the trip looks up its number.
  await openMirrors()
  record.calendarUuid = 5
  await record.save({ isSync: false })
  new Trip(record).send({})
  expect(socket.send).toHaveBeenLastCalledWith({}, { calendarId: 24 })
  await mergePushed(DbMenstruation.typeName, [{ ...record.toJson(), calendar_id: 11 }])
  expect(record.calendarId).toBe(11)
})
