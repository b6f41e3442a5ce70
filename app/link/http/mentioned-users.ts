import { toInteger } from '#app/base/json.ts'
import { isLogin } from '#app/base/login.ts'
import { debugLog } from '#app/base/log.ts'
import { dbUsers, DbUser } from '#app/data/user/db-user.ts'
import { saveAll } from '#app/store/row.ts'
import { paths } from '#protocol/names.ts'
import { BaseProvider } from './base-provider.ts'

const asked = new Set<number>([0])

/** Loads the users of whom a reply speaks and whom this phone doesn't know. Each is asked for once. */
export async function loadMentionedUsers(json: string) {
  if (!isLogin()) return
  const mentioned = new Set(Array.from(json.matchAll(/user_id.:(\d+)/g), ([, id]) => toInteger(id)!))
  const news = [...mentioned].filter((userId) => !asked.has(userId))
  for (const userId of news) asked.add(userId)
  if (!news.length) return
  try {
    await loadUsers(news)
  } catch (error) {
    for (const userId of news) asked.delete(userId)
    debugLog('Users could not be loaded', { error, tag: 'users' })
  }
}

async function loadUsers(userIds: number[]) {
  const known = new Set(await dbUsers.where(({ userId }) => userId.isIn(userIds)).values('userId'))
  const unknown = userIds.filter((userId) => !known.has(userId))
  if (!unknown.length) return
  const parameters = { userids: unknown.join(), channelids: '' }
  const reply = await new BaseProvider().postForMessage(paths.users, parameters, {
    isBackground: true,
    isLoadUsers: false,
  })
  await saveAll(DbUser.fromJsonArray(await reply.responseMessage()), { isSync: false })
}
