import { expect, test, vi } from 'vitest'
import { toMap } from '#app/base/json.ts'
import { DbUser, DbUserAttribute } from '#app/data/user/db-user.ts'
import { serverContact } from '#app/link/http/server-contact.ts'
import { UserProvider } from '#app/link/http/user-provider.ts'
import { openSession } from '#app/link/session/open-session.ts'
import { UserSession } from '#app/link/session/user-session.ts'
import { connectivity } from '#app/platform/connectivity.ts'
import { openLocalStore } from '#app/store/local-store.ts'
import { openMirrors } from '#app/store/mirror.ts'
import { runServer } from '#server/testing/running.ts'
import { followProfile, sendProfile } from './send-profile.ts'

const phone = '13800000001'
const session = UserSession.instance

test('what a user says of himself without network is kept until the server has it', async () => {
  const server = await runServer()
  vi.stubGlobal('location', new URL(server.address))
  await openLocalStore()
  await openMirrors()
  await openSession()
  followProfile()
  const logIn = async () => {
    await UserProvider.instance.sendPhoneSms(phone)
    const code = server.lines.findLast((line) => line.startsWith(`sms ${phone}`))!.slice(-4)
    const reply = await UserProvider.instance.loginForPhone(phone, code)
    const { session_id } = (await reply.responseMessage()) as { session_id: string }
    await session.login(session_id, await reply.shouldBind(DbUser, 'app_user_info'))
  }
  await logIn()
  const other = (await server.phone(phone)).client
  const atServer = async () => toMap(await other.bootstrap())!

  connectivity.set(false)
  const user = session.userInfo!
  user.userName = '小满的妈妈'
  user.avatar = 'assets/images/avatar.png'
  user.setAttr(DbUserAttribute.gender, 1)
  await user.save()
  await sendProfile()

  session.set({ userId: 0, sessionId: undefined, userInfo: undefined, boostrupComplated: false })
  await session.load()
  await serverContact.request()
  expect(session.userInfo).toMatchObject({ userName: '小满的妈妈' })
  await session.logout()
  await logIn()
  expect(session.userInfo).toMatchObject({ userName: '小满的妈妈' })
  expect(await atServer()).toMatchObject({ user_name: null })

  connectivity.set(true)
  await vi.waitFor(() => expect(session.userInfo!.isSync).toBe(true), 10_000)
  expect(await atServer()).toMatchObject({
    user_name: '小满的妈妈',
    avatar: 'assets/images/avatar.png',
    attribute: '{"gender":1}',
  })
  await server.close()
})
