import { UserProvider } from '#app/link/http/user-provider.ts'
import { storedNames } from '#app/link/session/stored-names.ts'
import { UserSession } from '#app/link/session/user-session.ts'
import { preferences } from '#app/platform/preferences.ts'
import { forgetUser } from './forget-user.ts'

const { closedAccount } = storedNames
let leaving: Promise<void> | undefined

/** Ends the user's account for good, at the server and then here. Fails, with all as it was, when the server refuses. */
export async function closeAccount() {
  const { userId } = UserSession.instance
  await (await UserProvider.instance.deleteAccount(userId)).responseMessage()
  await preferences.set(closedAccount, userId)
  await leaveClosed()
}

/** What a closed account has left here goes, whether it was closed on this phone or on another. */
export const leaveClosed = () => (leaving ??= leave().finally(() => (leaving = undefined)))

async function leave() {
  const userId = preferences.number(closedAccount)
  if (!userId) return
  if (UserSession.instance.userId === userId) await UserSession.instance.logout()
  await forgetUser(userId)
  await preferences.remove(closedAccount)
}
