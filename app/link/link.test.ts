/*
 * Runs the client's session, HTTP calls and socket against a real server started in the same test
 * run. The tests share that server, one `UserSession` and one socket, and several go on from the
 * log-in an earlier one left behind, so their order matters. Only the notices are mocked, which
 * lets the tests check what the user would be told.
 */
import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import { DbUser } from '#app/data/user/db-user.ts'
import { protectedStorage } from '#app/platform/protected-storage.ts'
import { openLocalStore } from '#app/store/local-store.ts'
import { generateKeys } from '#protocol/cipher.ts'
import { paths } from '#protocol/names.ts'
import { runServer } from '#server/testing/running.ts'
import { BaseProvider } from './http/base-provider.ts'
import { serverContact } from './http/server-contact.ts'
import { UserProvider } from './http/user-provider.ts'
import { setNotices } from './notices.ts'
import { openSession } from './session/open-session.ts'
import { storedNames } from './session/stored-names.ts'
import { UserSession } from './session/user-session.ts'
import { RequestCheckDataUpgrade, ResponseDataUpgrade } from './socket/messages/data-upgrade.ts'
import { WebSocketController } from './socket/web-socket-controller.ts'
import { logIn } from './testing/log-in.ts'

const session = UserSession.instance
const socket = WebSocketController.businessInstance
const notices = { snackbar: vi.fn(), confirm: vi.fn(), isUserFree: vi.fn(), closeApp: vi.fn(), openLoginHome: vi.fn(), offerUpgrade: vi.fn() }
let server: Awaited<ReturnType<typeof runServer>>

beforeAll(async () => {
  server = await runServer()
  vi.stubGlobal('location', new URL(server.address))
  setNotices(notices)
  await openLocalStore()
  await openSession()
})
afterAll(() => server.close())

const askVersion = () => socket.sendAsync(new RequestCheckDataUpgrade(), ResponseDataUpgrade)
/**
 * The status follows the socket with a delay, so this polls until it has the expected value.
 */
const isConnected = (expected = true) => vi.waitFor(() => expect(session.networkStatus).toBe(expected))

test('from the first contact to an answer over the socket', async () => {
  await logIn(server, '13800000001')
  expect(session).toMatchObject({ isLogin: true, boostrupComplated: true, deviceId: 1 })
  // An empty address means that there is no package to download.
  expect(await askVersion()).toEqual(new ResponseDataUpgrade('', expect.any(Number)))
  await isConnected()
})

test('a refusal is shown and thrown with its text', async () => {
  // A wrong code. The call itself resolves with the refusal; it is `shouldBind` that throws it.
  const reply = await UserProvider.instance.loginForPhone('13800000001', '0')
  expect(notices.snackbar).toHaveBeenLastCalledWith('提示', reply.message, expect.anything())
  await expect(reply.shouldBind(DbUser, 'app_user_info')).rejects.toThrow('验证码错误')
})

test('a request survives a cut line, and what is listened for another log-in', async () => {
  const heard = vi.fn()
  const cancel = socket.addListener(ResponseDataUpgrade, heard)
  server.controls.cutSockets()
  // Without this wait the question could still leave over the old connection, and the test would
  // prove nothing.
  await isConnected(false)
  expect(await askVersion()).toBeInstanceOf(ResponseDataUpgrade)
  await logIn(server, '13800000002')
  expect(await askVersion()).toBeInstanceOf(ResponseDataUpgrade)
  // One answer after the cut and one after the other user's log-in, both heard by the listener
  // added before.
  expect(heard).toHaveBeenCalledTimes(2)
  cancel()
})

test('a change of the own profile is on the server at once', async () => {
  // `Object.assign` changes the session's own user row and returns it, so no copy is uploaded.
  const user = Object.assign(session.userInfo!, { userName: '小满' })
  socket.changeSyncDb(user, undefined, { jsonFieldNames: ['user_name'] })
  // The upload isn't awaited, so the server is asked again until it answers with the new name.
  await vi.waitFor(async () => {
    const reply = await new BaseProvider().postForMessage(paths.users, { userids: String(user.userId), channelids: '' })
    expect(await reply.responseMessage()).toMatchObject([{ user_name: '小满' }])
  })
})

test('a server with a new key is greeted anew by the next call', async () => {
  // Puts a foreign public key in place of the server's, which looks to the client as if the server
  // had changed its own.
  await session.setServerPublicKey((await generateKeys()).publicKey)
  const reply = await UserProvider.instance.getApps('')
  await expect(reply.responseMessage()).rejects.toThrow('解密数据失败！')
  // The failed call isn't repeated by itself; the next one gets through with the right key.
  expect(await (await UserProvider.instance.getApps('')).responseMessage()).toHaveProperty('apps')
})

test('a log-out ends the session on the server, too', async () => {
  await logIn(server, '13800000003')
  // Kept from before the log-out, which takes them out of the session.
  const { userId, sessionId, userInfo } = session
  await askVersion()
  await session.logout()
  // The log-out resets this flag and greets again without a session. Once it is true, the server
  // has answered that greeting.
  await vi.waitFor(() => expect(session.boostrupComplated).toBe(true))
  // With the old id put back, the refusal must come from the server and not from the client's own
  // state.
  session.set({ userId, sessionId, userInfo })
  const reply = await UserProvider.instance.getApps('')
  expect(reply.message).toContain('登录已过期')
  // Leaves a logged-in user for the next test, which reads the id from the session.
  await logIn(server, '13800000003')
})

test('the next start knows the user, and leaves when the server has ended the session', async () => {
  const { userId, sessionId } = session
  // Empties the memory as a restart would, while the storage keeps its values. `boostrupComplated`
  // must be false, or `request()` further down would return without greeting.
  session.set({ userId: 0, sessionId: undefined, userInfo: undefined, boostrupComplated: false })
  await session.load()
  expect(session).toMatchObject({ userId, sessionId, userInfo: { userId } })

  session.set({ sessionId: 'ended' })
  await serverContact.request()
  expect(session.isLogin).toBe(false)
  expect(notices.openLoginHome).toHaveBeenCalledOnce()
  // The stored id must go too, or the next start would load the ended session again.
  expect(await protectedStorage.read(storedNames.sessionId)).toBeUndefined()
  await isConnected(false)
})

test('whose session ends while the app runs hears that he must log in again', async () => {
  await logIn(server, '13800000003')
  session.set({ sessionId: 'ended' })
  // The greeting is already done here, so the ended id has to come out through the renewed link.
  socket.onDisconnect()
  socket.onReconnect()
  const told = expect.stringContaining('请重新登录')
  await vi.waitFor(() => expect(notices.snackbar).toHaveBeenLastCalledWith('提示', told))
  expect(session.isLogin).toBe(false)
})
