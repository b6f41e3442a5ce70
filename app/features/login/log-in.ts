import type { JsonMap } from '#app/base/json.ts'
import { DbUser } from '#app/data/user/db-user.ts'
import { openWelcomeGuide, preloadWelcomeGuide } from '#app/features/first-questions/index.ts'
import { tryCall } from '#app/kit/feedback/try-call.ts'
import type { GlobalDecoder } from '#app/link/http/global-decoder.ts'
import { UserSession } from '#app/link/session/user-session.ts'
import { loginResponse } from '#app/services/calendars/login-calendars.ts'

/**
 * Does what the server's answer allows: the calendars are there before the session says who is logged in. Resolves when there
 * is nothing more to come, so that the log-in page is at work until the next one covers it.
 */
export async function logIn(ask: () => Promise<GlobalDecoder>) {
  preloadWelcomeGuide()
  const isDone = await tryCall(async () => {
    const reply = await ask()
    const { payload, user } = await reply.shouldBindWithResponse((payload) => ({
      payload,
      user: DbUser.fromJson(payload.app_user_info as JsonMap),
    }))
    await loginResponse(payload)
    await UserSession.instance.login(String(payload.session_id), user)
  })
  if (isDone && UserSession.instance.isLogin) await openWelcomeGuide()
}
