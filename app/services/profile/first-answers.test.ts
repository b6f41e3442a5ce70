/*
 * Plays a new user's first answers through a test server: log in, fill in name, gender and
 * birthday, save, send, then read back what the server holds. The listener is set up before the
 * login, so that the server's pushes are heard from the start.
 */
import { expect, test, vi } from 'vitest'
import { toMap } from '#app/base/json.ts'
import { DbUserAttribute } from '#app/data/user/db-user.ts'
import { UserSession } from '#app/link/session/user-session.ts'
import { listenerSyncData } from '#app/link/socket/sync-data.ts'
import { receiveServerEvent } from '#app/link/sync/pushes.ts'
import { receiveUpdateTableResponse } from '#app/link/sync/table-updates.ts'
import { logIn } from '#app/link/testing/log-in.ts'
import { runWithServer } from '#app/link/testing/run-with-server.ts'
import { sendFirstAnswers } from './first-answers.ts'
import { canSendProfile } from './send-profile.ts'

const phone = '13800000001'

test('what a new user says of himself reaches the server at once', async () => {
  const server = await runWithServer()
  listenerSyncData({ receiveServerEvent, receiveUpdateTableResponse })
  await logIn(server, phone)
  // sendFirstAnswers returns without sending while this is false, so the test has to wait here.
  await vi.waitFor(() => expect(canSendProfile()).toBe(true))

  const user = UserSession.instance.userInfo!
  user.userName = '小满的妈妈'
  user.setAttr(DbUserAttribute.gender, 1)
  user.setDateOfBirth('1990-05-17 00:00:00.000000')
  await user.save()
  sendFirstAnswers(user)

  await vi.waitFor(() => expect(user.isSync).toBe(true))
  const atServer = toMap(await (await server.phone(phone)).client.bootstrap())!
  expect(atServer.user_name).toBe('小满的妈妈')
  // The birthday was set with microseconds but arrives cut to whole seconds.
  expect(toMap(atServer.attribute)).toEqual({ gender: 1, dateOfBirth: '1990-05-17 00:00:00' })
  await server.close()
})
