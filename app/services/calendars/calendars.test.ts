/*
 * Logs user 7 in with one main calendar and two others before each test, then looks at what a
 * repeated log-in, a lookup or a log-out does to them. The last test needs no log-in data: it
 * checks how a calendar's chosen record types are read.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { setLoginUserId } from '#app/base/login.ts'
import { DbAppsCalendar, dbAppsCalendars, getCalendar } from '#app/data/calendar/db-apps-calendar.ts'
import { dbCalendarUserIndexs } from '#app/data/calendar/db-calendar-user-index.ts'
import { openMirrors } from '#app/store/mirror.ts'
import { openLocalStore } from '#app/store/local-store.ts'
import { getCalendarTopsApps, setCalendarTopsApps } from './home-apps.ts'
import { loginResponse } from './login-calendars.ts'
import { getMainCurrent, getnUserIndex, getUserRoles } from './user-calendars.ts'

/**
 * Entry 1 is user 7's place in calendar 101, which the server knows as 51. The last argument
 * overrides fields of the calendar.
 */
const entry = (id: number, owner: number, calendar = {}) => ({
  ...{ id, uuid: id, user_id: 7, calendar_uuid: id + 100 },
  calendar: { id: id + 50, uuid: id + 100, user_id: owner, style: 'privateCalendar', is_can_delete: false, ...calendar },
})

const reply = {
  default_calendar: entry(1, 7, { role_name: '我的' }),
  calendars: [entry(2, 8), entry(3, 7, { is_can_delete: true })],
}

beforeEach(async () => {
  setLoginUserId(7)
  await openLocalStore()
  await openMirrors()
  await loginResponse(reply)
})

test('a second log-in brings no second calendar, and leaves what the server hasn\'t seen yet', async () => {
  const mine = getCalendar(101)!
  expect(mine).toMatchObject({ isSync: true, roleName: '我的' })
  await Object.assign(mine, { roleName: '小窝' }).save()
  const log = vi.spyOn(console, 'error').mockReturnValue()
  // The calendar without any ids is reported once, and those after it are still taken in.
  await loginResponse({ ...reply, calendars: [{ calendar: {} }, ...reply.calendars] })
  expect(log).toHaveBeenCalledOnce()
  log.mockRestore()
  // The server's "我的" must not replace a name that is still unsent.
  expect(mine).toMatchObject({ isSync: false, roleName: '小窝' })
  // Three calendars and three places, as after the first log-in: known ones are found again, not
  // added.
  expect([await dbAppsCalendars.where().count(), await dbCalendarUserIndexs.where().count()]).toEqual([3, 3])
})

test('the main calendar stays the main one after a look at another', () => {
  const main = getMainCurrent()
  expect(main?.calendarUuid).toBe(101)
  // The user has no place in 999, so there is nothing to find.
  expect([102, 103, 999].map((uuid) => getnUserIndex({ uuid })?.calendarUuid)).toEqual([102, 103, undefined])
  expect(getMainCurrent()).toBe(main)
  // Without a user there is no main calendar, though the rows are still stored.
  setLoginUserId(undefined)
  expect([getMainCurrent(), getUserRoles()]).toEqual([undefined, []])
})

test('a child\'s home has its record types without a choice', () => {
  const calendar = DbAppsCalendar.of({ style: 'childrenCalendar', attribute: '{"homeDisplay":["58"]}' })
  // An id stored as text doesn't count, so "58" leaves the ready-made list in force.
  expect(getCalendarTopsApps(calendar)).toEqual([71, 68, 67, 72, 70, 63])
  calendar.setAttr('homeDisplay', [58, 'x', 21])
  // The unusable "x" is dropped, and the order of the others stays.
  expect(getCalendarTopsApps(calendar)).toEqual([58, 21])
  setCalendarTopsApps(calendar, [])
  // An empty choice is a choice: it must not bring the ready-made list back.
  expect(getCalendarTopsApps(calendar), 'the user wants none').toEqual([])
})
