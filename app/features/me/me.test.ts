import { beforeEach, expect, test } from 'vitest'
import '#app/shell/reactive-rows.ts'
import { setClock } from '#app/base/clock.ts'
import { eventBus } from '#app/base/events.ts'
import { setLoginUserId } from '#app/base/login.ts'
import { ManualClock } from '#app/base/manual-clock.ts'
import { EventSwitchCalendar } from '#app/data/app-events/event-switch-calendar.ts'
import { DbAppsCalendar } from '#app/data/calendar/db-apps-calendar.ts'
import { DbCalendarUserIndex } from '#app/data/calendar/db-calendar-user-index.ts'
import { DbUser } from '#app/data/user/db-user.ts'
import { make } from '#app/kit/controller.ts'
import { UserSession } from '#app/link/session/user-session.ts'
import { followMemberInUse } from '#app/services/calendars/calendar-in-use.ts'
import { openLocalStore } from '#app/store/local-store.ts'
import { openMirrors } from '#app/store/mirror.ts'
import { ProfileController } from './profile-controller.ts'

const clock = new ManualClock('2024-03-05T20:00:00')

beforeEach(async () => {
  setClock(clock)
  await openLocalStore()
  await openMirrors()
  setLoginUserId(2)
})

async function joinCalendar(uuid: number) {
  await DbAppsCalendar.of({ uuid, userId: 2 }).save()
  const member = DbCalendarUserIndex.of({ uuid: uuid + 100, userId: 2, calendarUuid: uuid })
  await member.save()
  return member
}

test('a new user is welcomed until his first day is over, also when nobody touches the page', async () => {
  UserSession.instance.userInfo = DbUser.of({ createdAt: '2024-03-04 21:00:00.000000' })
  const me = make(ProfileController)
  expect([me.greeting.before, me.daysTogether]).toEqual(['欢迎加入，', 0])
  await clock.advance(3_601_000)
  expect([me.greeting.before, me.daysTogether]).toEqual(['hi，', 1])
  me.close()
})

test('the page works in the calendar that the user turned to last, until he leaves it', async () => {
  const [first, second] = [await joinCalendar(1), await joinCalendar(2)]
  const cancel = followMemberInUse()
  const turnTo = async (member: DbCalendarUserIndex) => eventBus.fire(new EventSwitchCalendar(member))
  await turnTo(first)
  const me = make(ProfileController)
  expect(me.current).toBe(first)
  await turnTo(second)
  expect(me.copyArgument()).toMatchObject({ current: second, calendar: second.calendar })
  second.isDelete = true
  await second.save()
  expect(me.current).not.toBe(second)
  me.close()
  cancel()
})
