/*
 * Follows `ProfileController` across the end of a user's first day, with a clock that is moved by
 * hand.
 */
import { beforeEach, expect, test } from 'vitest'
import '#app/shell/reactive-rows.ts'
import { setClock } from '#app/base/clock.ts'
import { setLoginUserId } from '#app/base/login.ts'
import { ManualClock } from '#app/base/manual-clock.ts'
import { DbUser } from '#app/data/user/db-user.ts'
import { make } from '#app/kit/controller.ts'
import { UserSession } from '#app/link/session/user-session.ts'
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

test('a new user is welcomed until his first day is over, also when nobody touches the page', async () => {
  // He joined 23 hours before the clock's time, which makes 0 whole days and leaves one hour of
  // the first.
  UserSession.instance.userInfo = DbUser.of({ createdAt: '2024-03-04 21:00:00.000000' })
  const me = make(ProfileController)
  expect([me.greeting.before, me.daysTogether]).toEqual(['欢迎加入，', 0])
  // The page's own timer is due after the remaining 3,600,000 ms plus 1000, which is just what
  // passes here. It then counts 24 hours and a second as one day.
  await clock.advance(3_601_000)
  expect([me.greeting.before, me.daysTogether]).toEqual(['hi，', 1])
  me.close()
})
