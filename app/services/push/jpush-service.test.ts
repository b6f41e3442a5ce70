/*
 * Checks when the push registration is reported: not before somebody is logged in, and then a
 * single time even if the login event comes twice.
 */
import { expect, test, vi } from 'vitest'
import { eventBus } from '#app/base/events.ts'
import { EventBoostrupComplated } from '#app/data/app-events/event-boostrup-complated.ts'
import { EventLogin } from '#app/data/app-events/event-login.ts'
import { UserProvider } from '#app/link/http/user-provider.ts'
import { UserSession } from '#app/link/session/user-session.ts'
import { push } from '#app/platform/push.ts'
import { JpushService } from './jpush-service.ts'

/**
 * A timer fires after the pending promise callbacks, so the checks that the events started have
 * run by then.
 */
const settled = () => new Promise((done) => setTimeout(done))

test('a new registration is told once, as soon as somebody is logged in', async () => {
  const report = vi.spyOn(UserProvider.instance, 'updateJpushId').mockResolvedValue(undefined as never)
  const session = UserSession.instance
  push.standIn.set({ registrationId: 'new' })
  await JpushService.instance.start()
  session.set({ boostrupComplated: true, serverPushId: 'old' })
  eventBus.fire(new EventBoostrupComplated())
  await settled()
  // 'new' differs from 'old' and the session is complete, so the missing login alone holds the
  // report back.
  expect(report).not.toHaveBeenCalled()

  session.set({ sessionId: 's', userId: 46 })
  for (const event of [new EventLogin(), new EventLogin()]) eventBus.fire(event)
  await settled()
  expect(report.mock.calls).toEqual([['new']])
})
