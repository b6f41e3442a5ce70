/*
 * Checks how payloads and a record's JSON text keep in step: edits are written back, foreign
 * changes are taken over, and unknown fields survive. Further cases cover what the timers of
 * feedings and sleeps count and show. Most tests build a record from plain data, open a payload,
 * and compare either the payload or the parsed text.
 */
import { beforeEach, expect, test } from 'vitest'
import { setClock } from '#app/base/clock.ts'
import { ManualClock } from '#app/base/manual-clock.ts'
import { BabyPuruContext } from './baby/baby-puru-context.ts'
import { BabyPuruFromModel } from './baby/baby-puru-from-model.ts'
import { SleepContext } from './baby/sleep-context.ts'
import { DbMenstruation } from './db-menstruation.ts'
import { AccountingContextModel } from './values/accounting-context-model.ts'
import { AppsContextSharedQuantity } from './values/shared-quantity.ts'
import { DuskLeafDiaryOpenaiResult } from './dusk-leaf-diary.ts'
import { VoiceRecordContext } from './voice-record-context.ts'

let clock: ManualClock
// One test advances the clock, so each gets a new one. Running timers below are counted up to
// 08:09:10.
beforeEach(() => setClock((clock = new ManualClock('2024-03-05T08:09:10'))))

const record = (formName: string, data: object) =>
  DbMenstruation.of({ formName, dataString: JSON.stringify(data) })
const dataOf = ({ dataString }: DbMenstruation) => JSON.parse(dataString)

test('what this app does not know of a payload survives its edit, beside it and within it', () => {
  const note = record('voice_record', {
    weight: 3,
    voice_record: { say: 'a', future: { b: 1 }, mark_date: [5] },
  })
  // Both `future` and `mark_date` are missing from the edited payload's JSON. Only `mark_date` is
  // known to the reader, so its absence means that it was emptied, while `future` is kept.
  Object.assign(note.voiceRecordContext, { say: 'b', markDate: [] })
  note.updateContext()
  const { weight, voice_record } = dataOf(note)
  expect(weight).toBe(3)
  expect(voice_record).toMatchObject({ say: 'b', future: { b: 1 } })
  expect(voice_record).not.toHaveProperty('mark_date')
})

test.each([
  ['beside the payload', { say: 'a', images: ['x'] }],
  ['under another form', { voice_record: { say: 'a', images: ['x'] } }],
])('an edit of a text that stands %s is read back', (_, data) => {
  const note = record('voice_record_image', data)
  note.voiceRecordContext.say = 'b'
  note.updateContext()
  expect(
    DbMenstruation.of({ formName: 'voice_record_image', dataString: note.dataString }).voiceRecordContext,
  ).toMatchObject({
    say: 'b',
    images: ['x'],
  })
})

// Here the key "weight" holds a text, not a payload. Writing an unedited payload there would
// replace "12.8" with an object, so `writeInto` returns the map as it was.
test('a value of the entry form that has the name of the form stays', () => {
  const weight = record('weight', { weight: '12.8' })
  weight.getFormContext()
  weight.updateContext()
  expect(dataOf(weight)).toEqual({ weight: '12.8' })
})

test('an open payload takes over what comes from elsewhere, but not where it was edited', () => {
  const note = record('voice_record', { voice_record: { say: 'a', images: [] } })
  const context = note.voiceRecordContext
  Object.assign(context, { say: 'mine', images: ['y'] })
  note.dataString = JSON.stringify({ voice_record: { say: 'theirs', images: ['x'] } })
  // A new text is taken over only when the payloads are next asked for, so this has to come before
  // the fields are compared. The object stays the same one.
  expect(note.voiceRecordContext).toBe(context)
  expect(context).toMatchObject({ say: 'mine', images: ['y', 'x'] })
})

test('values of the entry form are newer than the payload under the form name', () => {
  const bottle = record('baby_bottle', { baby_bottle: { category: '母乳', sub_weight: '60' } })
  // The merge puts 120 beside the payload, which still says 60; `fromForm` spreads the outer
  // values last, so 120 wins. The category comes from the payload, and the day from the clock.
  bottle.mergeDataString({ sub_weight: '120', time: '8:5' })
  const context = bottle.getFormContext()
  expect(context.getLines()).toEqual([{ text: '母乳 120 毫升' }])
  expect(context.getDate()).toBe('2024-03-05 08:05:00.000000')
})

// `fromForm` makes a general payload when no reader gives a form context. It gets just the entry
// under the form's name, hence `{ a: 1 }`.
test.each(['unheard_of', 'fetalMovementCounting'])(
  'a record of the type %s has a payload, too',
  (formName) => {
    const context = record(formName, { [formName]: { a: 1 } }).getFormContext()
    expect([context.toJson(), context.getTitle(), context.getAppName()]).toEqual([{ a: 1 }, '', ''])
  },
)

test('a diary page is found under its name and is stored there', () => {
  const page = new DbMenstruation()
  page.setContext(Object.assign(new DuskLeafDiaryOpenaiResult(), { diary: '[]' }))
  expect(dataOf(page).DuskLeafDiaryOpenaiResult.diary).toBe('[]')
  expect(page.findContext(DuskLeafDiaryOpenaiResult)?.diary).toBe('[]')
  expect(page.getContext(VoiceRecordContext)).toBeUndefined()
})

test('a breast feeding counts the side that is timed, unless its minutes were typed', async () => {
  const running = {
    isActive: true,
    timerMode: 'left',
    startTimer: '2024-03-05 08:07:40',
    leftDuration: 60_000,
  } as const
  expect(BabyPuruFromModel.of({ ...running, mode: 'keyboard' }).getTotal()).toBe(60_000)
  const puru = BabyPuruFromModel.of(running)
  const feeding = Object.assign(new BabyPuruContext(), { puru })
  // From 08:07:40 to 08:09:10 are 90 seconds; with the stored 60 that makes 150, or 02:30.
  expect(feeding.getLines().map(({ text }) => text)).toEqual(['02:30', '02:30', '00:00'])
  // Settling comes before the clock moves on: the further minute must not count, and the total
  // stays at 150 seconds.
  puru.settlementTimer()
  await clock.advance(60_000)
  expect([feeding.isTimerActive(), feeding.getCalculateTotalAmount()]).toEqual([false, 150])
})

test('a clock that was set back on a flight gives no time below 0, and no end before its start', () => {
  const [sleep, feeding] = [new SleepContext(), BabyPuruFromModel.of({ isActive: true, timerMode: 'left', leftDuration: 60_000 })]
  // The start lies almost five hours after the clock's time. The sleep counts 0 instead of a
  // negative time, and the feeding keeps its stored minute.
  sleep.startTimer = feeding.startTimer = '2024-03-05 13:00:00.000000'
  expect([sleep.totalTimer, feeding.getTotal()]).toEqual([0, 60_000])
  sleep.stopTimer()
  expect(sleep.endTimer).toBe(sleep.startTimer)
})

test.each(['baby_sleep', 'baby_event'])('a timer that was started in %s is known to run', (formName) => {
  const sleep = { start_timer: '2024-03-05 06:54:10' }
  expect(record(formName, { sleep }).getFormContext().isTimerActive()).toBe(true)
})

// From 06:54:10 to 08:09:10 are 75 minutes, shown as 75:00 without turning into hours. An end
// without a start counts nothing, and an empty sleep has no lines.
test.each([
  [{ start_timer: '2024-03-04 22:00:00', end_timer: '2024-03-04 23:30:00' }, ['共计：1小时30分钟']],
  [{ start_timer: '2024-03-05 06:54:10' }, ['时间:06:54', '计时:75:00']],
  [{ end_timer: '2024-03-05 06:54:10' }, ['时间:', '计时:00:00']],
  [{}, []],
])('the sleep %j reads as %j', (sleep, lines) => {
  const context = record('baby_sleep', { sleep }).getFormContext()
  expect(context.getLines().map(({ label, text }) => label + text)).toEqual(lines)
})

test('what lies deep in a payload is read back whole', () => {
  const sharedValueMap = { 1: { name: '午餐', value: '38', unit: '元' } }
  const lunch = record('accounting_expense', {})
  const dbContext = AppsContextSharedQuantity.fromJson({ text: '午餐 38 元', shared_value_map: sharedValueMap })
  lunch.setContext(Object.assign(new AccountingContextModel(), { dbContext }))
  const stored = record('accounting_expense', dataOf(lunch)).getContext(AccountingContextModel)
  expect(stored?.dbContext).toEqual(dbContext)
  // Two empty maps would be equal as well, so this makes sure that the value was read at all.
  expect(Object.keys(dbContext.sharedValueMap)).toHaveLength(1)
})
