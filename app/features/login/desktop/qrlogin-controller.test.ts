/*
 * Plays the server for `QrloginController`, whose requests are held open until a test answers or
 * rejects them by index. That puts the order of answers in the test's hands, so it can let one
 * come late, after the code has been replaced, or use up the requests a code is allowed.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { make } from '#app/kit/controller.ts'
import * as routes from '#app/kit/navigation/routes.ts'
import type { GlobalDecoder } from '#app/link/http/global-decoder.ts'
import { NetworkError } from '#app/link/http/transport.ts'
import { UserProvider } from '#app/link/http/user-provider.ts'
import { UserSession } from '#app/link/session/user-session.ts'
import { QrloginController, QrStatus } from './qrlogin-controller.ts'

// Only `goToStart` is replaced, so that the end of a log-in can be counted; the rest of the module
// stays real.
vi.mock(import('#app/kit/navigation/routes.ts'), async (load) => ({ ...(await load()), goToStart: vi.fn() }))

vi.mock('#app/services/calendars/login-calendars.ts', () => ({ loginResponse: async () => {} }))

const scanned = { qr_login: { status: 1 }, app_user_info: { id: 7, user_name: '小满的爸爸', avatar: 'assets/images/avatar.png' } }
const confirmed = { qr_login: { status: 3 }, session_id: 'new' }
const timeout = new NetworkError('网络请求失败 timeout')
let asked: PromiseWithResolvers<GlobalDecoder>[]

beforeEach(() => {
  asked = []
  vi.mocked(routes.goToStart).mockClear()
  vi.spyOn(UserSession.instance, 'login').mockResolvedValue()
  vi.spyOn(UserProvider.instance, 'qrLoginDesktop').mockImplementation(() => {
    asked.push(Promise.withResolvers())
    return asked.at(-1)!.promise
  })
})

const answer = async (request: number, payload: object) => {
  asked[request]!.resolve({ responseMessage: async () => payload } as unknown as GlobalDecoder)
  await vi.waitFor(() => {})
}

test('only the code that is shown logs in, however late the answer to an earlier one comes', async () => {
  const page = make(QrloginController)
  await answer(0, scanned)
  page.resetScan()
  await answer(1, confirmed)
  // Request 1 was opened for the first code when its scan was answered, and `resetScan` opened
  // request 2 for the new one. The confirmation in answer 1 therefore changes nothing.
  expect([page.status, page.scanUser]).toEqual([QrStatus.shown, undefined])
  await answer(2, scanned)
  expect(page).toMatchObject({ status: QrStatus.scanned, scanUser: { userId: 7 } })
  await answer(3, confirmed)
  await vi.waitFor(() => expect(page.status).toBe(QrStatus.confirmed))
  // The confirmation brings no user of its own, so the one from the scan is logged in.
  expect(UserSession.instance.login).toHaveBeenCalledExactlyOnceWith('new', page.scanUser)
  expect(routes.goToStart).toHaveBeenCalledOnce()
})

test('a code lives for three requests; a scan during the last one comes too late', async () => {
  const page = make(QrloginController)
  for (const request of [0, 1]) {
    asked[request]!.reject(timeout)
    // Each time-out leads to one more request: two after the first, three after the second.
    await vi.waitFor(() => expect(asked).toHaveLength(request + 2))
  }
  expect(page.status).toBe(QrStatus.shown)
  await answer(2, scanned)
  // The scan is taken, but asking on finds the three requests used up, so the code expires and no
  // fourth is sent.
  expect([page.status, asked.length]).toEqual([QrStatus.expired, 3])
})
