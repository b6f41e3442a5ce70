import { toInteger } from '#app/base/json.ts'
import { getUserId, isLogin } from '#app/base/login.ts'
import { debugLog } from '#app/base/log.ts'
import { DbUser } from '#app/data/user/db-user.ts'
import { updateUser } from '#app/data/user/save-user.ts'
import { paths } from '#protocol/names.ts'
import type { BaseProvider } from './base-provider.ts'

const asked = new Set<number>([0])

/**
 * Loads the others of whom a reply speaks, each once in a run: they may have another name by now. What the server says
 * of the user himself comes with its greeting.
 */
export async function loadMentionedUsers(json: string, provider: BaseProvider) {
  if (!isLogin()) return
  const mentioned = new Set(Array.from(json.matchAll(/user_id.:(\d+)/g), ([, id]) => toInteger(id)!))
  const news = [...mentioned].filter((userId) => !asked.has(userId) && userId !== getUserId())
  for (const userId of news) asked.add(userId)
  if (!news.length) return
  try {
    await loadUsers(news, provider)
  } catch (error) {
    for (const userId of news) asked.delete(userId)
    debugLog('Users could not be loaded', { error, tag: 'users' })
  }
}

async function loadUsers(userIds: number[], provider: BaseProvider) {
  const parameters = { userids: userIds.join(), channelids: '' }
  const reply = await provider.postForMessage(paths.users, parameters, {
    isBackground: true,
    isLoadUsers: false,
  })
  await Promise.all(DbUser.fromJsonArray(await reply.responseMessage()).map(updateUser))
}
