/*
 * Tests the search and the question field of the questions page against a real local store, with a
 * clock moved by hand and a socket that sends nothing. Each test writes records, types into the
 * field and advances the clock past the typing pause. The results come from a live query, so they
 * are waited for and not read at once.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { setClock } from '#app/base/clock.ts'
import { ManualClock } from '#app/base/manual-clock.ts'
import { DbAppsCalendar } from '#app/data/calendar/db-apps-calendar.ts'
import { DbCalendarUserIndex } from '#app/data/calendar/db-calendar-user-index.ts'
import { DbMenstruation } from '#app/data/menstruation/db-menstruation.ts'
import { VoiceRecordContext } from '#app/data/menstruation/voice-record-context.ts'
import { make } from '#app/kit/controller.ts'
import { WebSocketController } from '#app/link/socket/web-socket-controller.ts'
import { openLocalStore } from '#app/store/local-store.ts'
import { openMirrors } from '#app/store/mirror.ts'
import { QaController } from './qa-controller.ts'

let clock: ManualClock
let page: QaController

beforeEach(async () => {
  // Set before the page is made, so that its typing pause runs on this clock.
  setClock((clock = new ManualClock('2024-03-10T20:00')))
  await openLocalStore()
  await openMirrors()
  // The page asks for tips as soon as it is made; the stub keeps that request from going out.
  vi.spyOn(WebSocketController.businessInstance, 'send').mockReturnValue({ token: 1, request: '', body: '' })
  await DbAppsCalendar.of({ uuid: 7 }).save()
  page = make(QaController, { arguments: { current: DbCalendarUserIndex.of({ calendarUuid: 7 }) } })
})
afterEach(() => page.close())

/**
 * Every record gets a photo whose address contains 37, so a search for 37 would find them all if
 * it looked beyond the words. The default date is the day before the clock's.
 */
async function write(say: string, values: Partial<DbMenstruation> = {}) {
  const record = DbMenstruation.of({ formName: 'voice_record', calendarUuid: 7, date: '2024-03-09 08:00:00.000000', ...values })
  record.setContext(VoiceRecordContext.of({ say, images: ['http://a/37.jpg'] }), { key: record.formKey })
  await record.save()
  return record
}

/**
 * Compares the whole list in order, so a record too many fails as well as a missing one.
 */
async function shows(...texts: string[]) {
  await vi.waitFor(() => expect(page.searchResults.map(({ say }) => say)).toEqual(texts))
}

test('finds what is written in the calendar, by words or tags, the latest first, until it is deleted', async () => {
  await write('看大海', { keywords: ['游泳课'] })
  // A day later than the record before it, so it must come first.
  const swim = await write('今天去游泳', { date: '2024-03-10 08:00:00.000000' })
  await write('别家去游泳', { calendarUuid: 8 })
  // Has the tag but a form that the search leaves out, as the other calendar's record is left out
  // by its calendar.
  await write('', { formName: 'baby_sleep', keywords: ['游泳'] })
  page.inputText = '游泳'
  await clock.advance(500)
  await shows('今天去游泳', '看大海')
  await swim.delete()
  await shows('看大海')
})

test('what nobody reads in a record doesn’t find it', async () => {
  await write('下雨')
  await write('烧到 37 度')
  page.inputText = '37'
  await clock.advance(500)
  await shows('烧到 37 度')
})

test('searches when the typing pauses; an emptied field leaves the results', async () => {
  await write('今天去游泳')
  await write('看大海')
  page.inputText = '海'
  await clock.advance(400)
  page.inputText = '游'
  // 800 ms have passed since the first key but 400 since the second, which started the pause anew.
  // Nothing is searched until 100 ms more make it 500.
  await clock.advance(400)
  expect(page.found).toBeUndefined()
  await clock.advance(100)
  await shows('今天去游泳')
  page.inputText = ''
  await clock.advance(500)
  // The emptied field has waited its full pause too, yet the last search stands.
  expect(page).toMatchObject({ searchedText: '游', searchResults: [{ say: '今天去游泳' }] })
})

test('without a link a question stays in the field, and the page a search; the link is tried again', async () => {
  const reconnect = vi.spyOn(WebSocketController.businessInstance, 'requestReconnect').mockReturnValue()
  await write('今天去游泳')
  page.inputText = '游泳'
  // The socket isn't connected here, so sending returns before the field is cleared. The search
  // that the typing had scheduled still runs.
  await page.onSend()
  await clock.advance(500)
  await shows('今天去游泳')
  expect(page).toMatchObject({ inputText: '游泳', isAsking: false })
  expect(reconnect).toHaveBeenCalled()
})
