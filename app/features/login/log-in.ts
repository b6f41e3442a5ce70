import type { JsonMap } from '#app/base/json.ts'
import { debugLog } from '#app/base/log.ts'
import { DbUser } from '#app/data/user/db-user.ts'
import { openWelcomeGuide } from '#app/features/first-questions/index.ts'
import { notices, snackbar } from '#app/kit/feedback/snackbar.ts'
import type { GlobalDecoder } from '#app/link/http/global-decoder.ts'
import { failureOf } from '#app/link/http/transport.ts'
import { UserSession } from '#app/link/session/user-session.ts'
import { loginResponse } from '#app/services/calendars/login-calendars.ts'

/** Does what the server's answer allows: the calendars are there before the session says who is logged in. */
export async function logIn(ask: () => Promise<GlobalDecoder>) {
  const isDone = await tryCall(async () => {
    const reply = await ask()
    await reply.shouldBindWithResponse(async (payload) => {
      await loginResponse(payload)
      await UserSession.instance.login(String(payload.session_id), DbUser.fromJson(payload.app_user_info as JsonMap))
      return payload
    })
  })
  if (isDone && UserSession.instance.isLogin) void openWelcomeGuide()
}

/** Tells the user why a call has failed, and answers whether it hasn't. */
export async function tryCall(call: () => Promise<unknown>) {
  try {
    await call()
    return true
  } catch (error) {
    tellFailure(error)
    return false
  }
}

export function tellFailure(error: unknown) {
  debugLog('A log-in step failed', { error, tag: 'login' })
  tellOnce(failureOf(error))
}

/** What the server refuses has been shown as soon as its answer came. */
function tellOnce(text: string) {
  if (!notices.some(({ message }) => message === text)) snackbar('提示', text)
}
