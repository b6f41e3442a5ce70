/*
 * Runs records through the local store and its mirrors under a clock that moves only when a test
 * moves it. Each test sets the clock, then opens the store and the mirrors, and builds its records
 * from a server row or with voiceRecord. The tests pin down how records are found, which marks a
 * save leaves for syncing, when a record has to wait for the assistant, and what a deletion takes
 * along.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { setClock } from '#app/base/clock.ts'
import { writeJson } from '#app/base/json.ts'
import { ManualClock } from '#app/base/manual-clock.ts'
import { now } from '#app/base/time.ts'
import { DbAppsCalendar } from '#app/data/calendar/db-apps-calendar.ts'
import { DbTags } from '#app/data/tag/db-tags.ts'
import { openMirrors } from '#app/store/mirror.ts'
import { openLocalStore } from '#app/store/local-store.ts'
import { DbMenstruation, dbMenstruations } from './db-menstruation.ts'
import { VoiceRecordContext } from './voice-record-context.ts'

let clock: ManualClock

beforeEach(async () => {
  setClock((clock = new ManualClock('2024-03-05T08:09:10')))
  await openLocalStore()
  await openMirrors()
})

/**
 * Builds a record without saving it. `values` may replace even the form name, while the payload
 * stays under voice_record.
 */
function voiceRecord(context: Partial<VoiceRecordContext> = {}, values: Partial<DbMenstruation> = {}) {
  const record = DbMenstruation.of({ formName: 'voice_record', ...values })
  record.setContext(VoiceRecordContext.of({ say: '牛奶', ...context }), { key: 'voice_record' })
  return record
}

/**
 * The keywords come as JSON text and one number as a string, which fromJson must take. The 3.0
 * shows that the content is kept as text: parsing and writing it again would give 3.
 */
const sent = {
  id: 9,
  uuid: 42,
  calendar_uuid: 7,
  form_name: 'voice_record',
  event_date: '2024-03-05 08:00:00',
  content: '{"voice_record":{"say":"牛奶","images":[]},"weight":3.0}',
  attribute: '{"GptAnalyzeResults":{"MoodIndex":"7/10"},"is_top_index":true}',
  keywords: '["a","b"]',
  location: { lat: 0, lng: 0 },
  reserved_number_fields3: '12.5',
}

test('a record from the server is found by its form, its words and its mood, and goes back as it came', async () => {
  const record = DbMenstruation.fromJson(sent)
  await record.save({ isSync: false })
  // The mood 7 is derived from "7/10". A payload is one word with all its text, so what was said
  // needs hasPart, while the form name and the attribute mark are whole words.
  const found = dbMenstruations
    .where({ moodIndex: 7, calendarUuid: 7 })
    .where(
      ({ words }) => words.has('voice_record'),
      ({ words }) => words.hasPart('牛奶'),
    )
    .where(({ words }) => words.has('is_top_index:true'))
  // toBe asks for the very same object, not an equal one built anew from the row.
  expect(await found.first()).toBe(record)
  // Only these two fields go back in another form than they came in: as a real list and a real
  // number.
  const json = { ...sent, keywords: ['a', 'b'], reserved_number_fields3: 12.5 }
  expect(JSON.parse(writeJson(record.toJson()))).toMatchObject(json)
  // The point 0,0 is read as no place at all, yet it is written as 0,0 again.
  expect(record.location).toBeUndefined()
})

test('a record that nobody can read is stored like any other', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  // The oversized number in mark_date is what makes this payload unreadable; its text must still
  // be stored unchanged.
  const content = '{"voice_record":{"say":"牛奶","mark_date":[99999999999999999]}}'
  await DbMenstruation.fromJson({ ...sent, content }).save({ isSync: false })
  expect(await dbMenstruations.where({ uuid: 42 }).pick('dataString')).toEqual([{ dataString: content }])
})

// The option and the field of the same name are opposites: saving with isSync true asks for an
// upload and so leaves the record's isSync false.
test.each([
  ['a change by the user', { isCarried: false }, { isSync: true }, { isSync: false, isPermanentSync: false }],
  [
    'a change that the socket carries',
    { isCarried: true },
    { isSync: true },
    { isSync: false, isPermanentSync: true },
  ],
  [
    'a copy in step with the server',
    { isCarried: false },
    { isSync: false },
    { isSync: true, isPermanentSync: false },
  ],
])('%s is marked so, aloud and silently', async (_, values, options, marks) => {
  const updatedAt = '2024-03-05 08:00:00.000000'
  const record = voiceRecord({}, { ...values, updatedAt, isSync: true })
  await record.save({ isSync: false })
  const hear = vi.fn()
  dbMenstruations.watch(hear)
  // The silent round comes first, so the listener's total is 0 after it and 1 after the loud one.
  for (const silent of [true, false]) {
    // The mark is set back so that the first round can't decide the second, and the word count
    // changes so that there is something to save.
    Object.assign(record, { isSync: true, wordCount: record.wordCount + 1 })
    await record.save({ ...options, silent })
    expect(record).toMatchObject(marks)
    // Only a save that marks a change may move updatedAt.
    expect(record.updatedAt === updatedAt).toBe(marks.isSync)
    expect(hear).toHaveBeenCalledTimes(silent ? 0 : 1)
  }
})

test('records of a calendar that keeps to this phone are neither carried nor offered to the assistant', async () => {
  // The calendar has to be stored first, because saving the record looks up its storage mode
  // there.
  await DbAppsCalendar.of({ uuid: 7, attribute: '{"StorageMode":"local"}' }).save()
  const record = voiceRecord({}, { calendarUuid: 7, isCarried: true })
  await record.save()
  expect(record).toMatchObject({ storageMode: 'local', isPermanentSync: false })
  expect([record.isAnalysed(), record.isRetryRequest()]).toEqual([false, false])
})

const answered = '{"GptAnalyzeResults":{"Context":"好"}}'
// The first value after the title is the expected canSync; false means that the assistant comes
// first. In the row with an earlier text, replace touches only the first brace, so request_action
// lands beside the answer and not inside it.
test.each([
  ['a new voice record', false, {}, {}],
  ['one of the earliest days', false, {}, { formName: '' }],
  ['one with an answer', true, {}, { attribute: answered }],
  [
    'one with an answer to an earlier text',
    false,
    {},
    { attribute: answered.replace('{', '{"request_action":"updateAndRetry",') },
  ],
  ['a deleted one', true, {}, { isDelete: true }],
  ['a follow-up note', true, { textIsNeedAiAnalysis: false }, {}],
  ['one whose analysis was cancelled', true, {}, { attribute: '{"cancelGptRequest":true}' }],
  ['one that was moved to the cloud', true, {}, { attribute: '{"skipGptRequest":true}' }],
  ['a record of another kind', true, {}, { formName: 'height' }],
])('%s may go up without the assistant: %s', async (_, canSync, context, values) => {
  expect(await voiceRecord(context, values).canSync()).toBe(canSync)
})

test('an analysis goes on after a restart until it is five minutes old, and an earlier answer comes back', async () => {
  // Created years before the clock's start, the record shows that the five minutes don't count
  // from its creation.
  const record = voiceRecord({}, { attribute: answered, createdAt: '2020-01-01 00:00:00.000000' })
  await record.setIsRequesting(true)
  // Going through JSON text leaves only what is really written, as after a restart.
  const reloaded = () => DbMenstruation.fromJson(JSON.parse(writeJson(record.toJson())))
  expect([record.isRequesting, record.isPermanentSync, reloaded().isRequesting]).toEqual([true, true, true])
  // 301 seconds are one more than the five minutes.
  await clock.advance(301_000)
  expect([reloaded().isRequesting, reloaded().isRetryRequest()]).toEqual([false, true])

  // Stands for an answer that has arrived in part; ending the request must put the earlier one
  // back.
  record.analyzeResults!.context = 'half'
  await record.setIsRequesting(false)
  expect(record).toMatchObject({
    isPermanentSync: false,
    analyzeResults: { context: '好', isProgress: false },
  })
})

test('a deletion waits a moment, takes what was made of the record along, and is held by nothing', async () => {
  // Entries are matched by id and by createdAt, so the expense has to share this value with the
  // record.
  const createdAt = now()
  const expense = DbMenstruation.of({ formName: 'accounting_expense', remoteId: 5, isPermanentSync: true, createdAt })
  // It has the same remoteId but isn't given the shared createdAt, so it must survive.
  const stranger = DbMenstruation.of({ remoteId: 5 })
  const record = voiceRecord({}, { isPermanentSync: true, attribute: '{"accounting_expense":"[5]"}', createdAt })
  for (const row of [expense, stranger, record]) await row.save({ isSync: false })
  await record.delete()
  expect(stranger.isDelete).toBe(false)
  for (const deleted of [expense, record])
    expect(deleted).toMatchObject({ isDelete: true, isSync: false, isPermanentSync: false })
  // The clock stands still here, so the three seconds that delete() adds are still ahead.
  expect(record.syncAt! > now()).toBe(true)
})

test('themes are kept by name and by page, and found again in the calendar', async () => {
  const tags = [DbTags.of({ name: '旅行', calendarUuid: 7 }), DbTags.of({ name: '运动', calendarUuid: 7 })]
  for (const tag of tags) await tag.save()
  // No tag bears this old name, so it is gone once the tags are added.
  const record = voiceRecord({}, { calendarUuid: 7, theme: ['旧的'] })
  record.addThemesForTag(tags)
  // The second call shows that adding the same tags again makes no duplicates.
  record.addThemesForTag(tags)
  expect(record).toMatchObject({ theme: ['旅行', '运动'], themeUuids: tags.map((tag) => tag.getPageUuid()) })
  expect([record.getFirstTheme(), record.getAllThemes()]).toEqual([tags[0], tags])
  // This record knows its theme by name only; the page is found through the tag stored for its
  // calendar.
  expect(voiceRecord({}, { calendarUuid: 7, theme: ['运动'] }).getAllThemesUuid()).toEqual([
    tags[1]!.getPageUuid(),
  ])
})
