/*
 * Runs the form controllers against a local store, with a manual clock and a small set of record
 * types saved before each test. `open` makes a form and waits for its entries; the tests set
 * values in these, save, and read back with `stored` the rows that are not deleted. Opening a
 * second form within a test shows what the first one left behind, be it a saved row or a draft, so
 * the order of opening, saving and closing matters.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import '#app/shell/reactive-rows.ts'
import { setClock } from '#app/base/clock.ts'
import { toText, type JsonMap } from '#app/base/json.ts'
import { setLoginUserId } from '#app/base/login.ts'
import { ManualClock } from '#app/base/manual-clock.ts'
import { now, type Day } from '#app/base/time.ts'
import { DbApps, getAppFormName } from '#app/data/apps/db-apps.ts'
import { DbAppsCalendar } from '#app/data/calendar/db-apps-calendar.ts'
import { DbCalendarUserIndex } from '#app/data/calendar/db-calendar-user-index.ts'
import type { SleepForm } from '#app/data/forms/payload-forms.ts'
import { DbMenstruationAttributes, timerMark } from '#app/data/menstruation/attributes.ts'
import { dbMenstruations, DbMenstruation } from '#app/data/menstruation/db-menstruation.ts'
import { make } from '#app/kit/controller.ts'
import { connection } from '#app/store/connection.ts'
import { saveChange } from '#app/kit/save-change.ts'
import { openLocalStore } from '#app/store/local-store.ts'
import { openMirrors } from '#app/store/mirror.ts'
import { saveAll } from '#app/store/row.ts'
import { FormViewController } from './form-view-controller.ts'
import { MenstruationFormController } from './page/menstruation-form-controller.ts'
import { MenstruationRecordController } from './page/menstruation-record-controller.ts'

// Hoisted above the imports, so that a module that asks for `matchMedia` while it loads finds it.
// The plain EventTarget can be listened to, but has no `matches`.
vi.hoisted(() => vi.stubGlobal('matchMedia', () => new EventTarget()))

/**
 * The form name doubles as the shown name. Without `record_form` the options become `{}`, as JSON
 * leaves out undefined; such types only gather others by the ids in `children`.
 */
const type = (id: number, formName: string, record_form?: JsonMap, children: number[] = []) =>
  DbApps.of({ id, formName, name: formName, options: JSON.stringify({ record_form }), children })

/**
 * The key is the title and also the name under which the value is stored: `number('amount')` leads
 * to `{"amount":"120"}`.
 */
const number = (key: string) => ({ form_text_type: 'number_input', form_title: key, from_identify: key })
const time = { form_text_type: 'date_time', from_identify: 'time' }
const list = (...form_list: JsonMap[]) => ({ form_text_type: 'list', form_list })

let clock: ManualClock
let home: DbCalendarUserIndex

beforeEach(async () => {
  // It is 22:10 on 15 May, which makes the default day of `open` today. `clock` is kept so that
  // tests can move the time on.
  setClock((clock = new ManualClock('2026-05-15T22:10')))
  setLoginUserId(2)
  await openLocalStore()
  await openMirrors()
  // The place of user 2, who is logged in above, in calendar 1.
  home = DbCalendarUserIndex.of({ calendarUuid: 1, userId: 2, uuid: 11 })
  // Mood takes one answer, medicine and exercise take several. Health gathers temperature,
  // medicine and mood; growth shows bottle and temperature as tabs. Mood lies below both health
  // and exercises, which the test of choices in several tabs relies on.
  await saveAll([
    DbAppsCalendar.of({ uuid: 1, remoteId: 10 }),
    home,
    type(1, 'bottle', list(number('amount'), time)),
    type(2, 'mood', { form_text_type: 'radio', form_options: [{ value: '开心' }, { value: '平静' }] }),
    type(3, 'temperature', list(number('temperature'), time)),
    type(4, 'medicine', { form_text_type: 'muti_radio', form_options: [{ value: '钙片' }, { value: '感冒药' }] }),
    Object.assign(type(5, 'health', undefined, [3, 4, 2]), { isCate: 1 }),
    Object.assign(type(8, 'exercises', undefined, [2, 9]), { isCate: 1, sort: 1 }),
    type(9, 'exercise', { form_text_type: 'muti_radio', form_options: [{ value: '散步' }] }),
    Object.assign(type(6, 'growth', undefined, [1, 3]), { category: 'tabBar' }),
    type(7, 'baby_sleep', list({ form_text_type: 'sleep', from_identify: 'sleep', is_required: 1, form_title: '睡眠' })),
  ])
})
afterEach(() => setClock())

/**
 * Doesn't wait for the entries, so that a test can also watch a load that fails.
 */
const begin = (formName: string, selectedDate: Day, record?: DbMenstruation) =>
  make(FormViewController, { arguments: { current: home, selectedDate, argv: { app: getAppFormName(formName)!, record } } })

async function open(formName: string, selectedDate = '2026-05-15', record?: DbMenstruation) {
  const controller = begin(formName, selectedDate, record)
  // Entries are set in one step at the end of the load, so a list that isn't empty is complete.
  await vi.waitFor(() => expect(controller.entries).not.toEqual([]))
  return controller
}

/**
 * The amount comes before the time in the bottle's list. Setting the `text` of this controller
 * stands for typing.
 */
const amountOf = ({ entries }: FormViewController) => entries[0]!.form.formList[0]!.textEditingController
/**
 * Rows of the same time are ordered by form name, so medicine comes before mood.
 */
const stored = () => dbMenstruations.where({ isDelete: false }).sort('date', 'formName').pick('date', 'formName', 'dataString')

test('an entry lies on the chosen day at its own time, is one however often it is saved, and if deleted comes back with a change alone', async () => {
  const controller = await open('bottle', '2026-05-03')
  const [amount, time] = controller.entries[0]!.form.formList
  // Neither nothing nor a lone point is a number. The empty text touches nothing, yet a form that
  // stands alone is due all the same and fails its check.
  for (const text of ['', '.']) {
    amount!.setValue(text)
    expect(await controller.saveForm()).toBe(false)
  }
  amount!.setValue('120.')
  await controller.saveForm()
  time!.setValue('08:05')
  await controller.saveForm()
  // Both saves went into one record. The point at the end of `120.` is gone, and the time entered
  // later has moved the date to 08:05.
  expect(await stored()).toMatchObject([
    { date: '2026-05-03 08:05:00.000000', formName: 'bottle', dataString: '{"amount":"120","time":"08:05"}' },
  ])
  const [entry] = await dbMenstruations.where({}).find()
  // Somebody else deletes the entry. A save without a change answers true and writes nothing, so
  // it stays deleted; the 150 below is a change and brings it back.
  await Object.assign(entry!, { isDelete: true }).save()
  expect(await controller.saveForm()).toBe(true)
  expect(await stored()).toEqual([])
  amount!.setValue('150')
  await controller.saveForm()
  expect(await stored()).toHaveLength(1)
  // The other day begins a new entry. No time is entered for it, so it takes the 22:10 of the
  // clock.
  controller.selectedDay = '2026-05-04'
  await vi.waitFor(() => expect(controller.entries).not.toEqual([]))
  controller.entries[0]!.form.formList[0]!.setValue('90')
  await controller.saveForm()
  expect((await stored()).map(({ date }) => date)).toEqual(['2026-05-03 08:05:00.000000', '2026-05-04 22:10:00.000000'])
})

// The columns are when the form is opened, when it is saved, the time entered and the date
// expected. At 00:03 a time of 23:50 means the day before, and so does 21:00 at 10:00 in the
// morning; 10:30 at 10:00 stays on the same day.
test.each([
  ['a form opened before midnight', '15T23:58', '16T00:03', '', '2026-05-16 00:03'],
  ['what happened before midnight', '15T23:58', '16T00:03', '23:50', '2026-05-15 23:50'],
  ['what happened after midnight', '16T00:02', '16T00:03', '00:01', '2026-05-16 00:01'],
  ['what happened last evening', '16T10:00', '16T10:00', '21:00', '2026-05-15 21:00'],
  ['what is just about to happen', '16T10:00', '16T10:00', '10:30', '2026-05-16 10:30'],
])('%s lies on its day', async (_, opened, saved, time, date) => {
  setClock(new ManualClock(`2026-05-${opened}`))
  // The form is opened for what is today at that moment. Only then does a new entry go along when
  // the clock passes midnight before the save.
  const controller = await open('bottle', `2026-05-${opened.slice(0, 2)}`)
  setClock(new ManualClock(`2026-05-${saved}`))
  controller.entries[0]!.form.setValue({ amount: '120', time })
  expect(await controller.saveForm()).toBe(true)
  expect(await stored()).toMatchObject([{ date: expect.stringContaining(date) }])
})

test('two at night: a time that is corrected to one before midnight was last night, too', async () => {
  setClock(new ManualClock('2026-05-16T00:05'))
  const controller = await open('bottle', '2026-05-16')
  // The first save dates the record 16 May, 00:05. The second must move that same record back to
  // the 15th instead of adding another or putting 23:50 on the 16th.
  for (const time of ['00:05', '23:50']) {
    controller.entries[0]!.form.setValue({ amount: '120', time })
    expect(await controller.saveForm()).toBe(true)
  }
  expect(await stored()).toMatchObject([{ date: '2026-05-15 23:50:00.000000' }])
})

test('over midnight an open page of today becomes that of the new day, unless something on it waits to be stored', async () => {
  const pages = ['2026-05-15', '2026-05-15', '2026-05-03'].map((selectedDate) =>
    make(MenstruationFormController, { arguments: { current: home, selectedDate } }))
  const forms = pages.map((page) => page.formOf(page.tabApps[0]!))
  await vi.waitFor(() => expect(forms.every(({ isLoaded }) => isLoaded)).toBe(true))
  // Medicine is the first entry of health, the first tab. The tick leaves this page with something
  // that isn't stored yet.
  forms[1]!.entries[0]!.form.toggleMutiRadioSelected('钙片')
  // Two hours after 22:10 it is 00:10 on 16 May. The first page moves on, the second keeps its
  // tick on the 15th, and the third was never on today.
  await clock.advance(7_200_000)
  expect(forms.map(({ selectedDay }) => selectedDay)).toEqual(['2026-05-16', '2026-05-15', '2026-05-03'])
  for (const page of pages) page.close()
})

test('the page of the cycle goes along with the day, too', async () => {
  // The common setup lacks this type, so it has to be saved before the page is made.
  await saveAll([Object.assign(type(10, 'menstruation_settings', undefined, [2]), { isCate: 1 })])
  const page = make(MenstruationRecordController, { arguments: { current: home, selectedDate: '2026-05-15' } })
  await vi.waitFor(() => expect(page.form!.isLoaded).toBe(true))
  await clock.advance(7_200_000)
  expect(page.form!.selectedDay).toBe('2026-05-16')
  page.close()
})

test('only what was touched is stored; a choice is one record a day, and gone when it is taken back', async () => {
  const health = await open('health', '2026-05-03')
  const mood = health.entries.find(({ app }) => app.formName === 'mood')!
  mood.form.setValue('开心')
  expect(await health.saveForm()).toBe(true)
  const again = await open('health', '2026-05-03')
  // Temperature is part of health but no choice, so only medicine and mood are entries here.
  const [medicine, feeling] = again.entries
  expect(feeling!.form.selectedValue).toBe('开心')
  feeling!.form.setValue('平静')
  medicine!.form.toggleMutiRadioSelected('钙片')
  await again.saveForm()
  expect((await stored()).map(({ dataString }) => dataString)).toEqual(['{"medicine":["钙片"]}', '{"mood":"平静"}'])
  // Ticking again takes the only tick back. Nothing is chosen any more, and the record goes
  // instead of staying with an empty list.
  medicine!.form.toggleMutiRadioSelected('钙片')
  await again.saveForm()
  expect((await stored()).map(({ formName }) => formName)).toEqual(['mood'])
})

test('what two phones have ticked apart is one choice; what one of them takes back is gone', async () => {
  const entryOf = async () => (await open('medicine')).entries[0]!
  // This form opens before the other two records exist, so its own `chosen` stays empty. The save
  // has to find their ticks and join all three.
  const [mine, theirs] = [await entryOf(), { formName: 'medicine', calendarUuid: 1, date: now() }]
  await DbMenstruation.of({ ...theirs, dataString: '{"medicine":["感冒药"]}' }).save()
  await DbMenstruation.of({ ...theirs, dataString: '{"medicine":["维生素"]}' }).save()
  mine.form.toggleMutiRadioSelected('钙片')
  await mine.save()
  const later = await entryOf()
  expect(later.form.mutiRadioSelected.toSorted()).toEqual(['感冒药', '维生素', '钙片'])
  // A tick in both records would outlive being taken back in one.
  expect((await dbMenstruations.where().find()).flatMap(({ data }) => data.medicine)).toHaveLength(3)
  // Only what was taken back here goes; the two ticks that nobody touched stay.
  later.form.toggleMutiRadioSelected('感冒药')
  await later.save()
  expect((await entryOf()).form.mutiRadioSelected.toSorted()).toEqual(['维生素', '钙片'])
})

test('nobody chooses anew while the choices of the day can not be read; that can be tried again', async () => {
  // One read fails, the next ones work. Empty choices shown after a failure would look as if
  // nothing had been chosen that day, so there are no entries until `reading` has loaded.
  vi.spyOn(connection(), 'findRows').mockRejectedValueOnce(new Error('The file is busy'))
  const health = begin('health', '2026-05-03')
  await vi.waitFor(() => expect(health.reading.hasFailed).toBe(true))
  expect(health.entries).toEqual([])
  await health.reading.load()
  expect(health.entries.map(({ app }) => app.formName)).toEqual(['medicine', 'mood'])
})

test('a tab that is done stores what was entered in the others, and each choice is made in one of them', async () => {
  const page = make(MenstruationFormController, { arguments: { current: home, selectedDate: '2026-05-03' } })
  const [health, exercises] = page.tabApps.map((tab) => page.formOf(tab))
  // Exercises has two types below it but one entry: mood is already made in the tab of health.
  await vi.waitFor(() => expect([health!.entries.length, exercises!.entries.length]).toEqual([2, 1]))
  // The same text is ticked in both tabs, in medicine for health and in exercise for exercises.
  for (const { entries } of [health!, exercises!]) entries[0]!.form.toggleMutiRadioSelected('散步')
  await exercises!.saveForm()
  // Exercises is stored by now; `finish` has to store the medicine that was left in the other tab.
  await page.finish()
  expect((await stored()).map(({ formName }) => formName)).toEqual(['exercise', 'medicine'])
})

test('the tab for children opens first in the calendar of a child, and turns to another one when the user is taken out of the calendar of the first', async () => {
  const children = [21, 22].map((uuid) => DbCalendarUserIndex.of({ uuid, userId: 2, calendarUuid: uuid }))
  const calendars = children.map(({ uuid }) => DbAppsCalendar.of({ uuid, style: 'childrenCalendar' }))
  // Sorted behind health and exercises, so that opening on this tab can't come from simply
  // starting with the first.
  const tab = Object.assign(type(20, 'baby_home', undefined, [1]), { isCate: 1, sort: 2 })
  await saveAll([...calendars, ...children, tab])
  const opened = make(MenstruationFormController, { arguments: { current: children[0] } })
  expect(opened.tabApps[opened.pageController.page]).toBe(tab)
  const page = make(MenstruationFormController, { arguments: { current: home } })
  const form = page.formOf(tab)
  expect(form.current).toBe(children[0])
  // The user's place in the first child's calendar is deleted while the form of the tab still has
  // it as `current`. Turning to the tab must then find page and form with the second child.
  await saveChange(children[0]!, () => (children[0]!.isDelete = true))
  page.pageController.jumpToPage(page.tabApps.indexOf(tab))
  expect([page.current, form.current]).toEqual([children[1], children[1]])
})

test('weight and temperature from one page are two entries; a tab that lacks its number is shown', async () => {
  const growth = await open('growth')
  const [bottle, temperature] = growth.entries
  bottle!.form.formList[0]!.setValue('90')
  // A time without a number touches the temperature, so it is due but fails its check. The bottle
  // comes first and is stored before that, and `tabIndex` stays at 1, where the number is missing.
  temperature!.form.formList[1]!.setValue('07:00')
  expect(await growth.saveForm()).toBe(false)
  expect(growth.tabIndex).toBe(1)
  temperature!.form.formList[0]!.setValue('36.6')
  expect(await growth.saveForm()).toBe(true)
  // The bottle isn't stored twice, as nothing in it was touched since. Temperature comes first
  // because 07:00 lies before 22:10.
  expect((await stored()).map(({ formName }) => formName)).toEqual(['temperature', 'bottle'])
})

test('a sleep that began yesterday goes on in the form of today, in no earlier one, and stays one record of yesterday', async () => {
  const sleepOf = ({ entries }: FormViewController) => entries[0]!.form.formList[0] as SleepForm
  const evening = await open('baby_sleep')
  sleepOf(evening).data.startTimer = now()
  await evening.saveForm()
  evening.close()
  // From 22:10 this leads to 06:40 of the next day.
  await clock.advance(8.5 * 3600_000)
  // For a day other than today only timers that began on that day are gone on with, and this one
  // began on the 15th.
  expect(sleepOf(await open('baby_sleep', '2026-05-14')).data.startTimer).toBeUndefined()
  // The form of today goes on with whatever still runs, also from the day before.
  const morning = await open('baby_sleep', '2026-05-16')
  sleepOf(morning).data.stopTimer()
  await morning.saveForm()
  const [sleep, ...others] = await stored()
  expect(others).toEqual([])
  expect(sleep!.date).toBe('2026-05-15 22:10:00.000000')
  expect(JSON.parse(sleep!.dataString).sleep).toEqual({ start_timer: '2026-05-15 22:10:00', end_timer: '2026-05-16 06:40:00' })
  expect(sleepOf(await open('baby_sleep', '2026-05-16')).data.startTimer).toBeUndefined()
})

test('a sleep that two phones have timed apart is one as soon as somebody ends it, from when it began first', async () => {
  // A sleep as a phone leaves it while its timer runs: with a start, the timer's mark and no end.
  const timed = (date: string) =>
    DbMenstruation.of({ calendarUuid: 1, formName: 'baby_sleep', date, indexWords: [timerMark], dataString: `{"sleep":{"start_timer":"${date}"}}` })
  const forgotten = timed('2026-05-15 13:00:00')
  await saveAll([forgotten, ...['2026-05-15 21:50:00', '2026-05-15 21:55:00'].map(timed)])
  const end = async (record?: DbMenstruation) => {
    const form = await open('baby_sleep', '2026-05-15', record)
    ;(form.entries[0]!.form.formList[0] as SleepForm).data.stopTimer()
    await form.saveForm()
  }
  // Ending the sleep of 13:00 removes no other: the next began 8 hours and 50 minutes later, and
  // twins begin less than one hour apart.
  await end(forgotten)
  expect(await stored()).toHaveLength(3)
  // Without a record the form goes on with the earlier of the two twins, 21:50. The one of 21:55
  // began five minutes later and is deleted when this one ends.
  await end()
  expect((await stored()).map(({ dataString }) => JSON.parse(dataString).sleep)).toEqual([
    { start_timer: '2026-05-15 13:00:00', end_timer: '2026-05-15 22:10:00' },
    { start_timer: '2026-05-15 21:50:00', end_timer: '2026-05-15 22:10:00' },
  ])
})

test('what is half-written comes back for the same day and calendar alone, and goes with its save', async () => {
  // Neither saved nor closed, as when the app is killed: only the draft is left of it.
  const killed = await open('bottle')
  amountOf(killed).text = '1'
  killed.entries[0]!.remark = '没喝完'
  // The name of a new entry's draft contains the day, so the 14th doesn't find what was written
  // for the 15th.
  expect(amountOf(await open('bottle', '2026-05-14')).text).toBe('')
  const restored = await open('bottle')
  expect([amountOf(restored).text, restored.entries[0]!.remark]).toEqual(['1', '没喝完'])
  // The draft is handed to the save and goes with it; otherwise the next new bottle would begin
  // with the stored amount.
  await restored.saveForm()
  expect(amountOf(await open('bottle')).text).toBe('')
})

test.each(['stays open', 'is ended and opened again'])('what others correct in an entry whose form %s stands beside what is entered here', async (way) => {
  const values = { formName: 'bottle', calendarUuid: 1, date: '2026-05-15 08:00:00.000000' }
  const record = DbMenstruation.of({ ...values, dataString: '{"amount":"120","time":"08:00"}' })
  await record.save()
  const begun = await open('bottle', '2026-05-15', record)
  begun.entries[0]!.form.formList[1]!.setValue('07:30')
  begun.entries[0]!.remark = '睡着了'
  // The draft of the closed form also holds what stood there before. This lets the reopened form
  // tell what was entered here from what others changed meanwhile.
  if (way !== 'stays open') begun.close()
  record.mergeDataString({ amount: '150' })
  record.setAttr(DbMenstruationAttributes.remark, '没喝完')
  await record.save()
  const form = way === 'stays open' ? begun : await open('bottle', '2026-05-15', record)
  // The amount was changed by the others alone and is taken from them. The remark was written on
  // both sides, so both lines stay, theirs first.
  expect([amountOf(form).text, form.entries[0]!.remark]).toEqual(['150', '没喝完\n睡着了'])
  await form.saveForm()
  expect(record.data).toEqual({ amount: '150', time: '07:30' })
  expect(record.getAttr(DbMenstruationAttributes.remark, toText)).toBe('没喝完\n睡着了')
})

test('what others remark waits while something is typed, and is joined with it at the latest by the save', async () => {
  const record = DbMenstruation.of({ formName: 'bottle', calendarUuid: 1, date: now(), dataString: '{"amount":"120"}' })
  await record.save()
  const form = await open('bottle', '2026-05-15', record)
  const [entry] = form.entries
  // `wan` is the unfinished input of a word; replacing it now would break off the typing.
  Object.assign(entry!, { isTyping: true, remark: 'wan' })
  record.setAttr(DbMenstruationAttributes.remark, '没喝完')
  await record.save()
  expect(entry!.remark).toBe('wan')
  entry!.remark = '晚安'
  // The save ends the typing before it stores, so the remark that waited is joined with the
  // finished word instead of being overwritten.
  await form.saveForm()
  expect(record.getAttr(DbMenstruationAttributes.remark, toText)).toBe('没喝完\n晚安')
})

test('what is half-written outlives a save that fails, and belongs to the entry as soon as there is one', async () => {
  const form = await open('bottle')
  amountOf(form).text = '12'
  // Only the next save of a record fails. The draft must not go before the row is really stored.
  vi.spyOn(DbMenstruation.prototype, 'onSaveBefore').mockRejectedValueOnce(new Error('disk full'))
  expect(await form.saveForm()).toBe(false)
  expect(amountOf(await open('bottle')).text).toBe('12')
  // Not awaited, so that 120 is typed while 12 is being stored. The save compares with what it
  // took at its beginning, so 120 counts as not stored yet.
  const saved = form.saveForm()
  amountOf(form).text = '120'
  await saved
  const [record] = await dbMenstruations.where().find()
  // After the save the draft is named after the record, no longer after day and calendar. A new
  // bottle is empty, and the form of the record shows 120.
  expect([amountOf(await open('bottle')).text, amountOf(await open('bottle', '2026-05-15', record)).text]).toEqual(['', '120'])
})
