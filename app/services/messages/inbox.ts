import { getUserId } from '#app/base/login.ts'
import { now } from '#app/base/time.ts'
import { dbMessages, systemMessage, type DbMessages } from '#app/data/messages/db-messages.ts'
import { not } from '#app/store/condition.ts'
import { saveAll } from '#app/store/row.ts'

/** Whatever the user may see by now, the newest first. */
export const dueMessages = () =>
  dbMessages.where({ isDelete: false }).where(({ reminder }) => reminder.below(now())).sort('-updatedAt')

/** News of the makers for everybody, and for the user alone. Others who use this phone have theirs on it, too. */
export const news = () =>
  dueMessages().where({ msgType: systemMessage }).where(({ reviceUserId }) => reviceUserId.isIn([0, getUserId()]))

/** What others did that concerns the user. */
export const interactions = () =>
  dueMessages().where({ reviceUserId: getUserId() }).where(({ msgType }) => not(msgType.is(systemMessage)))

export async function markRead(messages: readonly DbMessages[]) {
  const unread = messages.filter(({ isRead }) => !isRead)
  for (const message of unread) message.isRead = 1
  if (unread.length) await saveAll(unread)
}
