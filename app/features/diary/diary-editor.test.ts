/*
 * Tests the diary page together with its entry, drafts and polishing on a local store. The set-up
 * opens the store before the mirrors and then saves the calendar, its user index, the topic and
 * the journal form that the pages build on. Entries are looked up and stored in one shared queue,
 * so settled marks the point from which results can be compared. After each test the controllers
 * that are left are closed and the queue is awaited, or a late save would run into the next test.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { writeJson } from '#app/base/json.ts'
import type { Day } from '#app/base/time.ts'
import { DbApps } from '#app/data/apps/db-apps.ts'
import { DbAppsCalendar, getCalendar } from '#app/data/calendar/db-apps-calendar.ts'
import { DbCalendarUserIndex } from '#app/data/calendar/db-calendar-user-index.ts'
import { dbMenstruations, DbMenstruation } from '#app/data/menstruation/db-menstruation.ts'
import { DuskLeafDiaryOpenaiResult } from '#app/data/menstruation/dusk-leaf-diary.ts'
import type { StorageMode } from '#app/data/record/storage-mode.ts'
import { DbTags } from '#app/data/tag/db-tags.ts'
import { liveControllers, make } from '#app/kit/controller.ts'
import { WebSocketController } from '#app/link/socket/web-socket-controller.ts'
import { RequestDiaryCompletions, ResponseDiaryCompletions } from '#app/services/chat/messages/diary-completions.ts'
import { openLocalStore } from '#app/store/local-store.ts'
import { openMirrors } from '#app/store/mirror.ts'
import { DiaryEditorController } from './diary-editor-controller.ts'
import { settled } from './in-turn.ts'
import { storeLeftEntries } from './left-entries.ts'

const monday = '2024-03-04'
let topic: DbTags

async function open(day: Day = monday) {
  // The first wait lets earlier pages finish storing, the second lets the new entry look for its
  // record.
  await settled()
  const arguments_ = { current: DbCalendarUserIndex.of({ calendarUuid: 7 }), argv: { topic, day } }
  const page = make(DiaryEditorController, { arguments: arguments_, ready: Promise.resolve() })
  await settled()
  return page
}

const type = ({ editor }: DiaryEditorController, text: string) => editor.insert([{ insert: text }])
/**
 * Entries of one day have the same date, so the tests with two of them sort the texts themselves.
 */
const allEntries = () => dbMenstruations.where({}).sort('date').find()
const diaryOf = (entry: DbMenstruation) => entry.findContext(DuskLeafDiaryOpenaiResult)!.diary

/**
 * Goes past the page and its queue, straight to the record, as a change by somebody else would.
 */
function rewrite(entry: DbMenstruation, text: string) {
  entry.setContext(Object.assign(new DuskLeafDiaryOpenaiResult(), { diary: writeJson([{ insert: text }]) }))
  return entry.save()
}

beforeEach(async () => {
  await openLocalStore()
  await openMirrors()
  await DbAppsCalendar.of({ uuid: 7 }).save()
  await DbCalendarUserIndex.of({ calendarUuid: 7, userId: 0 }).save()
  topic = DbTags.of({ uuid: 70, name: '日记', calendarUuid: 7 })
  await topic.save()
  await DbApps.of({ id: 3, formName: 'calendar_journal' }).save()
})

afterEach(async () => {
  for (const controller of liveControllers()) controller.close()
  await settled()
})

test('each day has its entry, also with the same words; an untouched page writes none', async () => {
  for (const day of [monday, '2024-03-05']) {
    const page = await open(day)
    type(page, '晴')
    // Nobody calls onSave here: closing alone has to store the words.
    page.close()
    // Opened again while it is still being stored.
    expect((await open(day)).editor.text).toBe('晴')
  }
  const entries = await allEntries()
  expect(entries).toMatchObject([{ date: '2024-03-04 00:00:00.000000', theme: ['日记'] }, { date: '2024-03-05 00:00:00.000000' }])
  // Neither closing the pages that were opened again nor visiting an empty day may write. A
  // changed time would show the first, a third item in the list the second.
  const times = entries.map(({ updatedAt }) => updatedAt)
  for (const page of liveControllers()) page.close()
  await open('2024-03-06').then((page) => page.close())
  await settled()
  expect((await allEntries()).map(({ updatedAt }) => updatedAt)).toEqual(times)
})

test('when a write fails the page stays in writing, and the next one stores its words', async () => {
  const page = await open()
  type(page, '晴')
  // Fails once only, so the second onSave below goes through with the same words.
  vi.spyOn(DbMenstruation.prototype, 'onSaveBefore').mockRejectedValueOnce(new Error('disk full'))
  await page.onSave()
  expect([page.isWriting, page.editor.text, await allEntries()]).toEqual([true, '晴', []])
  await page.onSave()
  // The stored document ends with a line break, which editor.text leaves out.
  expect([page.isWriting, (await allEntries()).map(diaryOf)]).toEqual([false, ['[{"insert":"晴\\n"}]']])
})

test('what is typed while a save is on its way is stored by the next one', async () => {
  const page = await open()
  type(page, '晴')
  // The typing happens after the save has read the document. The first save therefore stores 晴 and
  // counts only that as stored, and the second still finds ，有风 to add.
  vi.spyOn(DbMenstruation.prototype, 'onSaveBefore').mockImplementationOnce(async () => type(page, '，有风'))
  await page.onSave()
  await page.onSave()
  expect((await allEntries()).map(diaryOf)).toEqual(['[{"insert":"晴，有风\\n"}]'])
})

test('a photo in place of another one is stored', async () => {
  const page = await open()
  // At the second call the range 0 to 1 holds the first image, so the length stays the same and
  // the image alone differs.
  const show = (image: string) => page.editor.replace({ start: 0, end: 1 }, [{ insert: { image } }])
  show('beach.jpg')
  await page.onSave()
  show('wood.jpg')
  await page.onSave()
  expect((await allEntries()).map(diaryOf)).toEqual([expect.stringContaining('wood.jpg')])
})

test('what others write appears beside the words of this page, whether their entry is there before or after them', async () => {
  const page = await open()
  type(page, '妈妈：晴')
  // Same calendar, form, day and topic, so the page's query finds it. The page has no record yet
  // and takes this one as its own, which is why a single entry is expected at the end.
  const theirs = DbMenstruation.of({ calendarUuid: 7, formName: 'calendar_journal', date: `${monday} 00:00:00.000000` })
  theirs.addThemesForTag([topic])
  await rewrite(theirs, '爸爸：早\n')
  await vi.waitFor(() => expect(page.editor.text).toContain('爸爸：早'))
  await rewrite(theirs, '爸爸：早安\n')
  // Which of the two lines comes first isn't part of the rule, so they are sorted.
  expect(page.editor.text.split('\n').sort()).toEqual(['妈妈：晴', '爸爸：早安'])
  await page.onSave()
  expect((await allEntries()).map(diaryOf)).toEqual([writeJson(page.editor.document)])
})

test('what wasn’t stored when the app ended is stored later, beside what others have written since', async () => {
  const page = await open()
  type(page, '早饭')
  await page.onSave()
  // The save on closing fails, so ，公园 is left in the draft alone.
  vi.spyOn(DbMenstruation.prototype, 'onSaveBefore').mockRejectedValueOnce(new Error('killed'))
  type(page, '，公园')
  page.close()
  await settled()
  await rewrite((await allEntries())[0]!, '下雨\n早饭\n')
  await storeLeftEntries()
  // Joined from three sides: 早饭 was known to both, the draft added ，公园 behind it and the others
  // put 下雨 before it.
  expect((await allEntries()).map(diaryOf)).toEqual([writeJson([{ insert: '下雨\n早饭，公园\n' }])])
})

test('what was half-written goes on in its own entry, also when another one of that day has arrived that is older', async () => {
  const page = await open()
  type(page, '爸爸：早饭')
  await page.onSave()
  vi.spyOn(DbMenstruation.prototype, 'onSaveBefore').mockRejectedValueOnce(new Error('killed'))
  type(page, '，公园')
  page.close()
  await settled()
  const theirs = DbMenstruation.of({ calendarUuid: 7, formName: 'calendar_journal', date: `${monday} 00:00:00.000000` })
  theirs.addThemesForTag([topic])
  // The early createdAt puts this entry first in the day's order. The draft still finds its own,
  // because its name contains the uuid of the record it was written in.
  await rewrite(Object.assign(theirs, { createdAt: `${monday} 06:00:00.000000` }), '妈妈：晴\n')
  await storeLeftEntries()
  expect((await allEntries()).map(diaryOf).sort()).toEqual(['妈妈：晴', '爸爸：早饭，公园'].map((text) => writeJson([{ insert: `${text}\n` }])))
})

test('a deleted day can be written on', async () => {
  const page = await open()
  type(page, '晴')
  // Nothing is stored yet, so there is no record to empty and the answer is false, though the
  // words are gone from the page.
  expect(await page.entry.empty()).toBe(false)
  type(page, '雨')
  await page.entry.save()
  expect(await page.entry.empty()).toBe(true)
  // The entry remains, with an empty text in it.
  expect((await allEntries()).map(diaryOf)).toEqual([''])
})

test('what was written in private is shown to nobody when its calendar has become shared', async () => {
  const calendar = getCalendar(7)!
  const keep = (mode: StorageMode) => {
    calendar.setStorageModel(mode)
    return calendar.save()
  }
  await keep('local')
  const page = await open()
  type(page, '秘密')
  await page.onSave()
  // The calendar changes while the page is open. The record was stored as local, and that has to
  // outweigh the calendar's new mode.
  await keep('cloud')
  const send = vi.spyOn(WebSocketController.businessInstance, 'send')
  page.onSendPolish()
  expect([page.entry.storageMode, send.mock.calls]).toEqual(['local', []])
})

test('the assistant’s words take the place of the paragraph that was sent, wherever it stands by then, and can be undone', async () => {
  // Filled in once the page listens for its answer; from then on the test speaks for the server.
  let tell = (_: object): unknown => undefined
  const socket = WebSocketController.businessInstance
  socket.status = 'connected'
  const send = vi.spyOn(socket, 'send').mockReturnValue({ token: 1, request: '', body: '' })
  vi.spyOn(socket, 'addListenerToken').mockImplementation((token, hear) => {
    tell = (payload) => hear({ token, payload })
    return () => {}
  })
  const page = await open()
  const { editor } = page
  type(page, '早饭\n去了公园\n晚饭')
  // The second line runs from 3 to 8 with its line break, so a selection from 4 to 5 lies within
  // it and the request holds 去了公园 as a full line.
  editor.select({ start: 4, end: 5 })
  page.onPolish()
  page.onSendPolish()
  expect((send.mock.lastCall![0] as RequestDiaryCompletions).toJson()).toMatchObject({
    current_text: '[{"insert":"去了公园\\n"}]',
    is_full_optimize: false,
    storage_mode: 'cloud',
  })
  tell(ResponseDiaryCompletions.fromJson({ text: '我们' }))
  expect(page.polish.replyText).toBe('我们')
  // The line now starts at 6 instead of 3 and has grown by ，真热. The reply has to land there and
  // keep the addition.
  editor.update([{ insert: '下雨\n早饭\n去了公园，真热\n晚饭\n' }])
  tell(ResponseDiaryCompletions.fromJson({ text: '[{"insert":"我们去了公园"}]', is_end: true, is_json_format: true }))
  page.onReplace()
  expect(editor.text).toBe('下雨\n早饭\n我们去了公园，真热\n晚饭')
  // One step takes back the replacement alone; 下雨 and ，真热 came before it and stay.
  editor.undo()
  expect(editor.text).toBe('下雨\n早饭\n去了公园，真热\n晚饭')
})
