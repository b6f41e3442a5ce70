import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import { DbUser } from '#app/data/user/db-user.ts'
import { openLocalStore } from '#app/store/local-store.ts'
import { runServer } from '#server/testing/running.ts'
import { UserProvider } from './http/user-provider.ts'
import { openSession } from './session/open-session.ts'
import { UserSession } from './session/user-session.ts'
import { RequestCheckDataUpgrade, ResponseDataUpgrade } from './socket/messages/data-upgrade.ts'
import { WebSocketController } from './socket/web-socket-controller.ts'

const session = UserSession.instance
const socket = WebSocketController.businessInstance
let server: Awaited<ReturnType<typeof runServer>>

beforeAll(async () => {
  server = await runServer()
  vi.stubGlobal('location', new URL(server.address))
  await openLocalStore()
  await openSession()
})
afterAll(() => server.close())

async function logIn(phone: string) {
  await UserProvider.instance.sendPhoneSms(phone)
  const code = server.lines.findLast((line) => line.startsWith(`sms ${phone}`))!.slice(-4)
  const reply = await UserProvider.instance.loginForPhone(phone, code)
  const { session_id } = (await reply.responseMessage()) as { session_id: string }
  await session.login(session_id, await reply.shouldBind(DbUser, 'app_user_info'))
}

test('logs in', async () => {
  await logIn('13800138000')
  expect(session.boostrupComplated).toBe(true)
  expect(session.isLogin).toBe(true)
  const reply = await socket.sendAsync(new RequestCheckDataUpgrade(0, session.appVersion), ResponseDataUpgrade)
  expect(reply).toEqual(new ResponseDataUpgrade('', 1))
  await vi.waitFor(() => expect(session.networkStatus).toBe(true))
})
