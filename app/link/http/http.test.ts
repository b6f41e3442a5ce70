/*
 * Logs in by phone against a server started for this test, with the local store opened and the
 * session loaded beforehand. It passes when the session counts as logged in.
 */
import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import { DbUser, getUser, users } from '#app/data/user/db-user.ts'
import { openLocalStore } from '#app/store/local-store.ts'
import { paths } from '#protocol/names.ts'
import { runServer } from '#server/testing/running.ts'
import { UserSession } from '../session/user-session.ts'
import { serverContact } from './server-contact.ts'
import { UserProvider } from './user-provider.ts'

const session = UserSession.instance
let server: Awaited<ReturnType<typeof runServer>>

beforeAll(async () => {
  server = await runServer()
  vi.stubGlobal('location', new URL(server.address))
  await openLocalStore()
  await session.load()
})
afterAll(() => server.close())

test('logs in', async () => {
  await UserProvider.instance.sendPhoneSms('13800138000')
  expect(session.boostrupComplated).toBe(true)
  // The server prints the message it would send; the last four characters of the newest such line
  // are the code.
  const code = server.lines.findLast((line) => line.startsWith('sms '))!.slice(-4)
  const reply = await UserProvider.instance.loginForPhone('13800138000', code)
  const user = await reply.shouldBind(DbUser, 'app_user_info')
  // The payload was already decrypted for the user above, so this reads the same result again.
  const { session_id } = (await reply.responseMessage()) as { session_id: string }
  await session.login(session_id, user)
  expect(session.isLogin).toBe(true)
})
