import { beforeEach, expect, test, vi } from 'vitest'
import '#app/shell/reactive-rows.ts'
import { setClock } from '#app/base/clock.ts'
import { eventBus } from '#app/base/events.ts'
import { setLoginUserId } from '#app/base/login.ts'
import { ManualClock } from '#app/base/manual-clock.ts'
import { EventSwitchCalendar } from '#app/data/app-events/event-switch-calendar.ts'
import { DbAppsCalendar } from '#app/data/calendar/db-apps-calendar.ts'
import { DbCalendarUserIndex } from '#app/data/calendar/db-calendar-user-index.ts'
import { DbMenstruation } from '#app/data/menstruation/db-menstruation.ts'
import { DbTags } from '#app/data/tag/db-tags.ts'
import { DbUser } from '#app/data/user/db-user.ts'
import { make } from '#app/kit/controller.ts'
import { UserSession } from '#app/link/session/user-session.ts'
import { followMemberInUse } from '#app/services/calendars/calendar-in-use.ts'
import { openLocalStore } from '#app/store/local-store.ts'
import { openMirrors } from '#app/store/mirror.ts'
import { ProfileController } from './profile-controller.ts'
import { ProfileStatController } from './profile-stat-controller.ts'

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

test('the counts are those of one calendar, without what was deleted', async () => {
  const member = await joinCalendar(1)
  const write = (recordType: string[], others = {}) =>
    DbMenstruation.of({ calendarUuid: 1, recordType, wordCount: 5, createdAt: '2024-03-04 12:00:00.000000', ...others }).save()
  await write(['voice_record_image', 'voice_record_audio'])
  await write([''])
  await write(['weight'], { createdAt: '2024-03-03 19:00:00.000000' })
  await write(['voice_record_video'], { isDelete: true })
  await write(['voice_record_video'], { calendarUuid: 2 })
  for (const tagType of ['voiceRecord', 'userTheme']) await DbTags.of({ calendarUuid: 1, tagType: [tagType] }).save()
  const counts = make(ProfileStatController, { arguments: { current: member } })
  await vi.waitFor(() => expect(counts.totalTags).toBe(1))
  const { totalInspirationCount, totalWords, consecutiveDays, totalPhotos, totalVideos, totalVoice } = counts
  expect([totalInspirationCount, totalWords, consecutiveDays, totalPhotos, totalVideos, totalVoice]).toEqual([2, 10, 3, 1, 0, 1])
  counts.close()
})
