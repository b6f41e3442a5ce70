import { getLoginUser, type DbUser } from '#app/data/user/db-user.ts'
import { saveChange } from '#app/kit/save-change.ts'
import { sendProfile } from '#app/services/profile/send-profile.ts'
import type { DbDraft } from '#app/store/db-drafts.ts'

/**
 * Changes what the user says of himself, here at once and for others as soon as the server can be reached. Answers
 * whether it was stored.
 */
export async function changeProfile(change: (user: DbUser) => void, drafts: readonly DbDraft[] = []) {
  const user = getLoginUser()
  const isStored = user !== undefined && (await saveChange(user, () => change(user), { drafts }))
  void sendProfile()
  return isStored
}
