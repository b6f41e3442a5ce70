/*
 * Checks what the publish bar keeps when it goes away: text, photos, the chosen task and a talk
 * that couldn't be stored. A second bar for the same calendar plays the next start of the app, so
 * what it shows must come from the drafts. Sending is mocked, and the tests move the clock
 * themselves.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { setClock } from '#app/base/clock.ts'
import { eventBus } from '#app/base/events.ts'
import { addUserId } from '#app/base/login.ts'
import { ManualClock } from '#app/base/manual-clock.ts'
import { EventOperationItem } from '#app/data/app-events/event-operation-item.ts'
import { DbAppsCalendar } from '#app/data/calendar/db-apps-calendar.ts'
import { DbCalendarUserIndex } from '#app/data/calendar/db-calendar-user-index.ts'
import { OperationItem } from '#app/data/community/operation-item.ts'
import { DbFileInfo } from '#app/data/file/db-file-info.ts'
import { keepRecording } from '#app/data/file/keep-recording.ts'
import { DbMenstruation } from '#app/data/menstruation/db-menstruation.ts'
import { make } from '#app/kit/controller.ts'
import { preferences } from '#app/platform/preferences.ts'
import { MenstruationServices } from '#app/services/records/menstruation-services.ts'
import { openLocalStore } from '#app/store/local-store.ts'
import { openMirrors } from '#app/store/mirror.ts'
import { saveAll } from '#app/store/row.ts'
import { BigEventPublishController } from './big-event-publish-controller.ts'
import { PublishWordsController } from './publish-words-controller.ts'

// Vitest lifts this above the imports, so the controller gets the mock as well.
vi.mock('#app/data/file/keep-recording.ts', () => ({ keepRecording: vi.fn() }))

function barOf(calendarUuid: number) {
  const place = { arguments: { current: DbCalendarUserIndex.of({ calendarUuid }) } }
  return make(BigEventPublishController, place, make(PublishWordsController, place))
}
const fieldOf = (calendarUuid: number) => barOf(calendarUuid).textController

beforeEach(async () => {
  await openLocalStore()
  await openMirrors()
  for (const uuid of [7, 8]) await DbAppsCalendar.of({ uuid }).save()
})

test('half a text is there again in its own calendar, and in no other', () => {
  fieldOf(7).text = '只写给自己的话'
  expect(fieldOf(8).text).toBe('')
  expect(fieldOf(7).text).toBe('只写给自己的话')
})

test('half a text that an earlier version of the app has kept comes back, once', async () => {
  const key = addUserId('publish_draft_7')
  await preferences.set(key, '今天下雨')
  const field = fieldOf(7)
  expect(field.text).toBe('今天下雨')
  // The key goes only after the draft is stored, so its absence shows that the move is over.
  await vi.waitFor(() => expect(preferences.text(key)).toBeUndefined())
  field.text = ''
  expect(fieldOf(7).text).toBe('')
})

test('photos are there again, also when the app ends a second time while they are being looked up', async () => {
  const photo = (uniqueNumber: number) =>
    new DbFileInfo('record', { uniqueNumber, networkUri: `https://a/upload/record/0-${uniqueNumber}.jpg`, isSync: true })
  const [beach, wood] = [photo(1), photo(2)]
  await saveAll([beach, wood], { isSync: false })
  barOf(7).photos.all = [beach]
  // Nobody waits for `back` here, so the first photo may still be being looked up. The third bar
  // must show both, the earlier one first.
  barOf(7).photos.all = [wood]
  const { photos } = barOf(7)
  await photos.back
  expect(photos.all).toEqual([beach, wood])
})

test('a growth task stays chosen for the next record, until the day is over', async () => {
  const clock = new ManualClock('2024-03-05T09:00')
  setClock(clock)
  const bar = barOf(7)
  const chosen = new EventOperationItem(OperationItem.fromJson({ id: 3, name: '读几页书', tags: ['阅读', '书'] }))
  // The second event finds both tags in the text and adds nothing. Each tag brings a space on
  // either side, hence the two between them.
  for (let times = 0; times < 2; times++) eventBus.fire(chosen)
  await vi.waitFor(() => expect(bar.textController.text).toBe(' #阅读  #书 '))
  bar.close()
  expect(barOf(7).task).toMatchObject({ id: 3, name: '读几页书' })
  // A whole day in milliseconds: the clock then shows 6 March, and a task kept on 5 March is left
  // alone.
  await clock.advance(86_400_000)
  expect(barOf(7).task).toBeUndefined()
  setClock()
})

test('what is said while a day ends stands where it began', async () => {
  const clock = new ManualClock('2024-12-31T23:59')
  setClock(clock)
  const send = vi.spyOn(MenstruationServices, 'webSocketSendRecordContext').mockResolvedValue(new DbMenstruation())
  const bar = barOf(7)
  bar.onStartRecord()
  // 90 seconds after 23:59 it is 00:00:30 on 1 January, yet the record takes the time that
  // onStartRecord set down.
  await clock.advance(90_000)
  await bar.onSendRecord({ text: '新年快乐', url: '', end: true })
  expect(send.mock.lastCall![1]!.date).toMatch(/^2024-12-31 23:59/)
  setClock()
})

test.each([
  ['its record', '宝宝会翻身了'],
  ['the sound', undefined],
])('what was said on a full phone is a record of its own when somebody speaks there again: without room for %s', async (_, said) => {
  // The size in the name tells which pieces arrived: three of 100 bytes make a file of 344, and a
  // piece of the second talk among them would make it 444.
  vi.mocked(keepRecording).mockImplementation(async ({ size }) => `a recording of ${size} bytes`)
  const send = vi.spyOn(MenstruationServices, 'webSocketSendRecordContext').mockResolvedValue(new DbMenstruation())
  // Only the first record is refused. Without words the first talk ends in onFailRecord and sends
  // nothing.
  if (said) send.mockRejectedValueOnce(new Error('full'))
  const bar = barOf(7)
  const speak = async (text: string | undefined, pieces: number) => {
    bar.onStartRecord()
    await bar.onHeard(Array.from({ length: pieces }, () => new Uint8Array(100)))
    await (text ? bar.onSendRecord({ text, url: '', end: true }) : bar.onFailRecord())
  }
  await speak(said, 3)
  await speak('他笑了', 1)
  // The second press sends the talk left behind. Its words are empty, so its recording stands in
  // the list; a refused call counts, too.
  expect(send.mock.calls.map(([, sent]) => sent!.recordContext!.say || sent!.recordContext!.audioPath)).toEqual([
    ...(said ? [said] : []), 'a recording of 344 bytes', '他笑了',
  ])
})
