/*
 * Follows the countdown editor from opening to saving, for new and for shared events. Most tests
 * change the form or the rule, let others change the same event object, and check after `onSave`
 * that only what was edited here has been replaced. The store is opened before each test and the
 * clock stands still, so default times can be compared exactly.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { setClock } from '#app/base/clock.ts'
import { setLoginUserId } from '#app/base/login.ts'
import { ManualClock } from '#app/base/manual-clock.ts'
import { DbAppsCalendar } from '#app/data/calendar/db-apps-calendar.ts'
import { DbCalendarUserIndex } from '#app/data/calendar/db-calendar-user-index.ts'
import { DbCalendarEvent, dbCalendarEvents } from '#app/data/events/db-calendar-event.ts'
import type { RepeatAttribute } from '#app/data/events/repeat/repeat-attribute.ts'
import { make } from '#app/kit/controller.ts'
import { openLocalStore } from '#app/store/local-store.ts'
import { openMirrors } from '#app/store/mirror.ts'
import { CountdownCreateController, type CountdownCreation } from './countdown-create-controller.ts'
import { moveTo } from './countdown-form.ts'

// Has to exist before the imported modules load, in case one of them asks for it then.
vi.hoisted(() => vi.stubGlobal('matchMedia', () => new EventTarget()))

let home: DbCalendarUserIndex

beforeEach(async () => {
  // Deliberately not a full hour, so that the 09:00 of a new countdown can't be mistaken for the
  // current time.
  setClock(new ManualClock('2026-05-15T14:37'))
  setLoginUserId(2)
  await openLocalStore()
  await openMirrors()
  for (const uuid of [1, 7]) await DbAppsCalendar.of({ uuid, remoteId: uuid * 10 }).save()
  // The editor is opened from calendar 1, while the shared event belongs to calendar 7. Saving
  // must not move the event over.
  home = DbCalendarUserIndex.of({ calendarUuid: 1, userId: 2, uuid: 11 })
  await home.save()
  await DbCalendarUserIndex.of({ calendarUuid: 7, userId: 2, uuid: 17 }).save()
})
afterEach(() => setClock())

/** From the user's own calendar, as a notification does. */
const open = (argv: CountdownCreation) => make(CountdownCreateController, { arguments: { current: home, argv } })

/**
 * Holds more than the editor changes: a second event type, tags, a remark and the key `later` in
 * the attribute. The event's `repeat_unit` also differs from the rule's unit, so a mix-up of the
 * two would show.
 */
const shared = {
  uuid: 5, id: 50, sort: 0, title: '外婆生日', event_time: '1958-03-15 00:00:00', dead_time: '2030-01-01 00:00:00',
  calendar_uuid: 7, calendar_id: 70, user_id: 3, event_type: ['notes', 'countdownDays'], tags: ['没有标签的类别', '家人'],
  theme_uuids: ['9'], remark: '[{"insert":"蛋糕要无糖的\\n"}]', repeat_unit: 'month',
  attribute: JSON.stringify({
    cardType: 'birthday', isBirthdayAge: true, later: 1,
    repeatInterval: { unit: 'year', event_time: '1958-03-15 00:00:00.000000', dead_time: '2030-01-01 00:00:00.000000', day: [15], year_month: 3, close_remind: false },
  }),
}

test('whoever changes the title of a shared countdown changes nothing else', async () => {
  const event = DbCalendarEvent.fromJson(shared)
  await event.save({ isSync: false })
  // These three are left out of the comparison because a save may change them.
  const { updated_at, is_sync, timer_max_time, ...before } = event.toJson()
  const editor = open({ event })
  editor.form.title = ' 外婆七十大寿 '
  await editor.onSave()
  expect(event.toJson()).toMatchObject({ ...before, title: '外婆七十大寿', attribute: expect.anything() })
  // Compared as parsed values, since the order of keys in the text may differ after a save.
  expect(JSON.parse(event.attribute)).toEqual(JSON.parse(shared.attribute))
})

test('what others change while the editor is open stands', async () => {
  const event = DbCalendarEvent.fromJson(shared)
  await event.save()
  const editor = open({ event })
  // One hour ahead here against the 15 minutes of the others below. Both reminders must be there
  // in the end, as the lists are joined and not replaced.
  editor.changeRule({ closeRemind: true, advanceRemindTime: [3_600_000] })
  editor.form.time = { hour: 18, minute: 30 }
  const theirs = event.getRepeatAttribute().copy()
  event.setRepeatAttribute(Object.assign(theirs, { advanceRemindTime: [900_000], eventTime: '1958-03-16 00:00:00.000000' }))
  Object.assign(event, { title: '外婆的生日', eventTime: '1958-03-16 00:00:00.000000' })
  await editor.onSave()
  // The day comes from the others and the time from this editor: the 16th and 18:30 are merged
  // into one value.
  expect(event).toMatchObject({ title: '外婆的生日', eventTime: '1958-03-16 18:30:00.000000' })
  const advanceRemindTime = expect.arrayContaining([900_000, 3_600_000])
  expect(event.getRepeatAttribute()).toMatchObject({ advanceRemindTime, closeRemind: true, unit: 'year' })
})

test('a rule that was being changed when the app ended is there again, beside what others made of it since', async () => {
  const event = DbCalendarEvent.fromJson(shared)
  await event.save()
  const rule: Partial<RepeatAttribute> = { unit: 'month', value: 2, monthMode: 1, monthWeek: [{ '-1': 5 }], skipStatutoryHolidays: true }
  // This editor is neither saved nor closed, so the change has to be remembered by `changeRule`
  // itself. The next editor for the event picks it up and saves it without a change of its own.
  open({ event }).changeRule(rule)
  event.setRepeatAttribute(Object.assign(event.getRepeatAttribute().copy(), { advanceRemindTime: [900_000] }))
  await open({ event }).onSave()
  // `yearMonth` was touched by nobody and keeps the 3 from the stored rule.
  expect(event.getRepeatAttribute()).toMatchObject({ ...rule, advanceRemindTime: [900_000], yearMonth: 3 })
})

test('whoever saves a countdown that somebody deleted meanwhile has it back', async () => {
  const event = DbCalendarEvent.fromJson(shared)
  await event.save()
  const editor = open({ event })
  editor.form.title = '外婆七十大寿'
  // The deletion is saved while the editor is still open; its later save has to clear the mark
  // again.
  event.isDelete = true
  await event.save()
  await editor.onSave()
  expect(event).toMatchObject({ title: '外婆七十大寿', isDelete: false })
})

test('a new countdown rings at the time that it shows, once, however often it is saved', async () => {
  const editor = open({})
  // A title of spaces counts as empty, so this save must leave no event behind.
  editor.form.title = '  '
  await editor.onSave()
  expect(await dbCalendarEvents.where().count()).toBe(0)
  editor.form.title = '去海边'
  // The second save starts before the first has ended, and still there may be only one event.
  await Promise.all([editor.onSave(), editor.onSave()])
  const [event, ...others] = await dbCalendarEvents.where().find()
  expect(others).toEqual([])
  const eventTime = '2026-05-15 09:00:00.000000'
  // The event's own `repeatUnit` is 'year' although its rule says 'none'; the rule in the next
  // check is the one that tells it doesn't repeat.
  expect(event).toMatchObject({ eventTime, calendarUuid: 1, repeatUnit: 'year', remark: '', eventType: ['countdownDays'] })
  expect(event!.getRepeatAttribute()).toMatchObject({ eventTime, unit: 'none', closeRemind: false })
})

test('what comes every year goes along to another day, and has no end once it comes no more', async () => {
  const event = DbCalendarEvent.fromJson(shared)
  await event.save()
  const editor = open({ event })
  // The rule has to follow the date: `yearMonth` goes from 3 to 4 and `day` from 15 to 2. The
  // time, midnight before, comes out as 09:00, like that of a new countdown.
  moveTo(editor.form, '1958-04-02')
  await editor.onSave()
  const eventTime = '1958-04-02 09:00:00.000000'
  expect(event.eventTime).toBe(eventTime)
  expect(event.getRepeatAttribute()).toMatchObject({ eventTime, yearMonth: 4, day: [2] })
  const other = open({ event })
  other.changeRule({ unit: 'none' })
  // Until the save the change belongs to the editor alone, and the event still repeats.
  expect(event.getRepeatAttribute().unit).toBe('year')
  await other.onSave()
  // The end date stands both on the event and in its rule, so it has to go from both.
  expect([event.deadTime, event.getRepeatAttribute().deadTime]).toEqual([undefined, undefined])
})
