/*
 * Checks that a failure to store the session ends as a notice to the user and does not escape from
 * `logIn`.
 */
import { expect, test, vi } from 'vitest'
import { noRoom } from '#app/base/storage-error.ts'
import { notices } from '#app/kit/feedback/snackbar.ts'
import { GlobalDecoder } from '#app/link/http/global-decoder.ts'
import { UserSession } from '#app/link/session/user-session.ts'
import { openLocalStore } from '#app/store/local-store.ts'
import { logIn } from './log-in.ts'

test('whoever has no room left on his phone learns why he can’t log in', async () => {
  await openLocalStore()
  const reply = GlobalDecoder.fromText('{"code":0,"message":""}')
  vi.spyOn(reply, 'responseMessage').mockResolvedValue({ app_user_info: { user_id: 7, uuid: 7 }, session_id: 'session' })
  // The server has agreed by now, and only the step on the phone fails. `logIn` still resolves, so
  // the test can await it plainly and then read the notices.
  vi.spyOn(UserSession.instance, 'login').mockRejectedValue(noRoom(new Error('The disk is full')))
  await logIn(async () => reply)
  expect(notices.map(({ message }) => message)).toEqual([expect.stringContaining('存储空间满了')])
})
