import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { EventLogout } from '#app/data/app-events/event-logout.ts'
import { setClock } from '#app/base/clock.ts'
import { eventBus } from '#app/base/events.ts'
import type { Lifetime } from '#app/base/lifetime.ts'
import { setLoginUserId } from '#app/base/login.ts'
import { ManualClock } from '#app/base/manual-clock.ts'
import { DbAppsCalendar } from '#app/data/calendar/db-apps-calendar.ts'
import { DbCalendarUserIndex } from '#app/data/calendar/db-calendar-user-index.ts'
import { DbCalendarEvent } from '#app/data/events/db-calendar-event.ts'
import { RepeatAttribute } from '#app/data/events/repeat/repeat-attribute.ts'
import { dbSchedules } from '#app/data/events/schedule/db-schedule.ts'
import { notices, setNotices } from '#app/link/notices.ts'
import { WebSocketController } from '#app/link/socket/web-socket-controller.ts'
import { lifecycle } from '#app/platform/lifecycle.ts'
import { notifications } from '#app/platform/notifications.ts'
import { permissions } from '#app/platform/permissions.ts'
import { openLocalStore } from '#app/store/local-store.ts'
import { openMirrors } from '#app/store/mirror.ts'
import { saveAll } from '#app/store/row.ts'
import { CalendarResponse } from '../holidays/messages.ts'
import { followReminders } from './follow-reminders.ts'
import { askPhone, requestPermissionDialog, silencePhone } from './notification-helper.ts'
import { setOpenCountdown } from './open-countdown.ts'

const day = 86_400_000
/**
 * A test that replaces the clock has to set this variable along with setClock, because timesAtRest
 * advances whatever it holds.
 */
let clock: ManualClock
/**
 * A test that restarts the reminders assigns the new lifetime here, so that afterEach ends the one
 * still running.
 */
let life: Lifetime
let member: DbCalendarUserIndex

beforeEach(async () => {
  setClock((clock = new ManualClock('2026-09-21T12:00')))
  setLoginUserId(2)
  permissions.standIn.set({ known: { notifications: 'granted' } })
  await openLocalStore()
  await openMirrors()
  await notifications.cancelAll()
  member = DbCalendarUserIndex.of({ uuid: 6, userId: 2, calendarUuid: 5 })
  await saveAll([DbAppsCalendar.of({ uuid: 5 }), member])
  life = await followReminders()
})
afterEach(() => {
  life.close()
  setClock()
})

/** What is expected of the times at which the phone is going to ring may take several rests on a busy machine. */
const planned = (choose = (times: string[]): unknown => times, message?: string) =>
  expect.poll(async () => choose(await timesAtRest()), { message })

/**
 * Planning waits for a burst of 500 ms on the manual clock and then for real asynchronous work, so
 * each round gives time to both. Several rounds let a plan that brings about another one settle
 * too. Every call moves the manual clock on by 1.8 seconds.
 */
async function timesAtRest() {
  for (let round = 0; round < 3; round++) {
    await new Promise((done) => setTimeout(done, 30))
    await clock.advance(600)
  }
  // Cut to the minute, the times sort as text in the order in which they come.
  return notifications.standIn.value.pending.map(({ at }) => at.slice(0, 16)).sort()
}

const first = ([time]: string[]) => time

/**
 * The event takes its time from the rule unless `values` brings another one. Going through
 * setRepeatAttribute matters to the last test, where such an event counts as the user's own.
 */
async function save(rule: Partial<RepeatAttribute>, values: Partial<DbCalendarEvent> = {}) {
  const event = DbCalendarEvent.of({ title: '吃药', calendarUuid: 5, eventTime: rule.eventTime, ...values })
  event.setRepeatAttribute(RepeatAttribute.of(rule))
  await event.save()
  return event
}

test('a daily medicine rings on each day of three weeks without the app, and on when it is opened after a year', async () => {
  await save({ unit: 'day', eventTime: '2026-09-01 08:00:00.000000' })
  // Today's 08:00 has passed, so the count runs from September 22 to October 12: 9 days and 12
  // days.
  await planned((times) => times.filter((time) => time < '2026-10-13')).toHaveLength(21)
  // The 400 alarms of the first plan end in October 2027, so a ring in 2028 can only come from a
  // new plan.
  life.close()
  setClock((clock = new ManualClock('2028-01-05T12:00')))
  life = await followReminders()
  await planned(first).toBe('2028-01-06 08:00')
})

test('what another member moves rings once, at its new time, and not on a holiday that the rule skips', async () => {
  // The end is exclusive: October 1 is skipped, while October 8 rings.
  const holiday = [{ name: '国庆节', start: '2026-10-01 00:00:00', end: '2026-10-08 00:00:00', days: 7 }]
  const socket = vi.spyOn(WebSocketController.businessInstance, 'sendAsync')
  const answer = (version: number, holiday: object[]) =>
    socket.mockImplementation(async (request) => CalendarResponse.fromJson({ ...request, version, holiday }))
  answer(1, holiday)
  const rule: Partial<RepeatAttribute> = { unit: 'week', week: [4], skipStatutoryHolidays: true, advanceRemindTime: [0] }
  const event = await save({ ...rule, eventTime: '2026-09-24 10:00:00.000000' })
  // The first plan doesn't know the holidays yet and would include October 1. Their arrival brings
  // the second plan, for which the poll waits.
  await planned((times) => times.slice(0, 3)).toEqual(['2026-09-24 10:00', '2026-10-08 10:00', '2026-10-15 10:00'])
  event.setRepeatAttribute(RepeatAttribute.of({ ...rule, eventTime: '2026-09-24 11:00:00.000000' }))
  await event.save({ isSync: false })
  await planned((times) => times.slice(0, 2)).toEqual(['2026-09-24 11:00', '2026-10-08 11:00'])
  answer(2, [])
  // The daily timer renews the plan, after which learnHolidays also asks for news of years that
  // are already known. Without the holiday, October 1 rings again.
  await clock.advance(day)
  await planned((times) => times.slice(0, 2), 'the server knows better by now').toEqual(['2026-09-24 11:00', '2026-10-01 11:00'])
})

test('a task that is made weekly no longer rings every day', async () => {
  const rule = { eventTime: '2026-09-22 10:00:00.000000' }
  const event = await save(rule)
  await planned().toEqual(['2026-09-22 10:00'])
  event.setRepeatAttribute(RepeatAttribute.of({ ...rule, unit: 'week' }))
  await event.save()
  await planned((times) => times.slice(0, 2)).toEqual(['2026-09-22 10:00', '2026-09-29 10:00'])
  // The first time is the same under both rules, so the times alone wouldn't show an alarm that
  // had stayed daily.
  expect((await notifications.pending()).some(({ isDaily }) => isDaily)).toBe(false)
})

test('a birthday comes every year, also without a repetition, and a rule that makes no sense silences only its own event', async () => {
  const birthday = DbCalendarEvent.of({ title: '外婆', calendarUuid: 5, eventType: ['countdownDays'] })
  birthday.setCountdownDaysCardType('birthday')
  birthday.setRepeatAttribute(RepeatAttribute.of({ eventTime: '1958-03-15 09:00:00.000000' }))
  await birthday.save()
  // These rules are written as raw JSON. ringsOf catches a failure for each event separately, so
  // the birthday is still planned.
  for (const rule of ['{"unit":"day","value":{}}', '{"unit":"ebbinghaus","event_time":"9999-12-31 23:00:00"}'])
    await DbCalendarEvent.of({ calendarUuid: 5, attribute: `{"repeatInterval":${rule}}` }).save()
  await planned((times) => times.slice(0, 2)).toEqual(['2027-03-15 09:00', '2028-03-15 09:00'])
})

test('a reminder on the screen still opens its countdown after an edit and a restart, once', async () => {
  const open = vi.fn()
  setOpenCountdown(open)
  const event = await save({ eventTime: '2026-09-22 08:00:00.000000' }, { eventType: ['countdownDays'], title: '旅行' })
  await planned().toHaveLength(1)
  await clock.advance(day)
  const [shown] = await notifications.shown()
  // No days are left at the moment of ringing, so titleAt adds no number of days.
  expect(shown?.title).toBe('旅行就是今天')
  event.title = '海边旅行'
  await event.save()
  await timesAtRest()
  life.close()
  notifications.standIn.set({ pending: [], shown: [] })
  life = await followReminders()
  lifecycle.set('paused')
  lifecycle.set('resumed')
  await planned(() => open.mock.calls).toEqual([[[event]]])
  expect(await notifications.shown()).toEqual([])
})

test('what was wiped from the screen is forgotten', async () => {
  await save({ unit: 'day', eventTime: '2026-09-21 13:00:00.000000' })
  await planned(first).toBe('2026-09-21 13:00')
  // One hour, which takes the clock just past 13:00.
  await clock.advance(day / 24)
  // Wiping the notification leaves its row in the database. The next plan still takes it for
  // unseen, and schedulePlan then removes it because the phone neither shows nor holds it.
  await notifications.cancel((await notifications.shown())[0]!.id)
  // An event without a time adds no alarm here, but saving it sets off a new plan.
  await save({})
  await planned(first).toBe('2026-09-22 13:00')
  expect((await dbSchedules.where().min('reminder'))?.slice(0, 16)).toBe('2026-09-22 13:00')
})

test.each<[string, (event: DbCalendarEvent) => unknown]>([
  ['deleted', (event) => Object.assign(event, { isDelete: true }).save()],
  ['done', (event) => Object.assign(event, { status: 1 }).save()],
  ['in a calendar that was left', () => Object.assign(member, { isDelete: true }).save()],
  ['of somebody who has logged out', () => {
    setLoginUserId(undefined)
    // Logging out renews at once instead of waiting for the burst, and without a login renew
    // clears everything.
    eventBus.fire(new EventLogout())
  }],
])('a task that is %s is silent', async (_, end) => {
  // The advance is in milliseconds: 900,000 are 15 minutes, which gives 12:45 besides the time of
  // the event itself.
  const event = await save({ eventTime: '2026-09-21 13:00:00.000000', advanceRemindTime: [900_000] })
  await planned().toEqual(['2026-09-21 12:45', '2026-09-21 13:00'])
  await clock.advance(day / 24)
  expect(await notifications.shown()).toHaveLength(2)
  await end(event)
  await planned().toEqual([])
  // Notifications already on the screen have to go as well, not just the alarms to come.
  expect(await notifications.shown()).toEqual([])
})

test('a phone that only gets reminders from others asks once whether it may ring, when its user has a moment', async () => {
  life.close()
  permissions.standIn.set({ known: { notifications: 'denied' }, answers: { notifications: 'granted' } })
  const [isUserFree, confirm] = [vi.fn(() => false), vi.fn(async () => true)]
  setNotices({ ...notices(), isUserFree, confirm })
  // Saved while nothing is watching, so askForOwn doesn't see it and can't ask on its account.
  const event = await save({ unit: 'day', eventTime: '2026-09-01 08:00:00.000000' })
  life = await followReminders()
  await planned().toEqual([])
  // With isSync set the event doesn't count as the user's own, so only mayAsk could lead to a
  // question, and it refuses while the user is busy.
  await Object.assign(event, { title: '吃两片药', isSync: true }).save({ isSync: false })
  await planned().toEqual([])
  expect(confirm).not.toHaveBeenCalled()
  isUserFree.mockReturnValue(true)
  // Nothing watches isUserFree, so a return to the app has to bring the next plan. That one finds
  // a reminder and asks, and the consent fires EventRinging, which plans again.
  lifecycle.set('paused')
  lifecycle.set('resumed')
  await planned(first).toBe('2026-09-22 08:00')
  expect(confirm).toHaveBeenCalledOnce()
})

test('a phone that its user has silenced rings no more, and again for all when he wants it', async () => {
  await save({ eventTime: '2026-09-21 13:00:00.000000' })
  await planned().toEqual(['2026-09-21 13:00'])
  // The permission stays granted, so mayAsk doesn't apply either and the stored plan is cleared.
  // Asking for sound again therefore has to rebuild it from the events.
  silencePhone()
  await planned().toEqual([])
  await askPhone()
  await planned().toEqual(['2026-09-21 13:00'])
})

test('whoever has said that the phone may not ring is asked again only when he sets a reminder', async () => {
  permissions.standIn.set({ known: { notifications: 'denied' }, answers: { notifications: 'granted' } })
  const confirm = vi.fn(async () => false)
  setNotices({ ...notices(), confirm })
  // The first call stores the refusal, and the second returns false without showing the dialog.
  expect([await requestPermissionDialog(), await requestPermissionDialog()]).toEqual([false, false])
  // The rule comes in as raw JSON instead of through setRepeatAttribute, so it stands for one that
  // somebody else has set.
  await DbCalendarEvent.of({ calendarUuid: 5, attribute: '{"repeatInterval":{"unit":"day","event_time":"2026-09-01 08:00:00"}}' }).save()
  await timesAtRest()
  expect(confirm).toHaveBeenCalledOnce()
  // A rule set here gets past the stored refusal, because askForOwn passes isForOwn.
  await save({ eventTime: '2026-09-22 09:00:00.000000' })
  await expect.poll(() => confirm.mock.calls).toHaveLength(2)
})
