/*
 * Logs a test in by phone number: asks for a code, picks it out of the server's output lines, and
 * opens a session from the reply.
 */
import { DbUser } from '#app/data/user/db-user.ts'
import type { runServer } from '#server/testing/running.ts'
import { UserProvider } from '../http/user-provider.ts'
import { UserSession } from '../session/user-session.ts'

/** Goes the way of the user, with the code that the server sends. */
export async function logIn({ lines }: Pick<Awaited<ReturnType<typeof runServer>>, 'lines'>, phone: string) {
  await UserProvider.instance.sendPhoneSms(phone)
  // The newest matching line counts, so a repeated login doesn't take an older code.
  const code = lines.findLast((line) => line.startsWith(`sms ${phone}`))!.slice(-4)
  const reply = await UserProvider.instance.loginForPhone(phone, code)
  const { session_id } = (await reply.responseMessage()) as { session_id: string }
  await UserSession.instance.login(session_id, await reply.shouldBind(DbUser, 'app_user_info'))
}
