import { UserProvider } from '#app/link/http/user-provider.ts'
import { UserSession } from '#app/link/session/user-session.ts'
import { preferences } from '#app/platform/preferences.ts'
import { forgetUser } from './forget-user.ts'

const closedAccount = 'closed_account'

/** Ends the user's account for good, at the server and then here. Fails, with all as it was, when the server refuses. */
export async function closeAccount() {
  const { userId } = UserSession.instance
  await (await UserProvider.instance.deleteAccount(userId)).responseMessage()
  await preferences.set(closedAccount, userId)
  await leaveClosed()
}

/** Goes on at the next start if the app was ended meanwhile. */
export async function leaveClosed() {
  const userId = preferences.number(closedAccount)
  if (!userId) return
  if (UserSession.instance.userId === userId) await UserSession.instance.logout()
  await forgetUser(userId)
  await preferences.remove(closedAccount)
}
