import { debugLog } from '#app/base/log.ts'
import { DbBotProfile, dbBotProfiles } from '#app/data/chat/db-bot-profile.ts'
import { dbChatSessions, type DbChatSession } from '#app/data/chat/db-chat-session.ts'
import { UserProvider } from '#app/link/http/user-provider.ts'

/** The session with this id of the server's. */
export const getChatSession = (remoteId: number): Promise<DbChatSession | undefined> =>
  dbChatSessions.where({ remoteId }).first()

/** The persona with this id, from the server when this phone hasn't met it yet; nothing when that can't be asked. */
export async function getBotProfile(id: number | undefined): Promise<DbBotProfile | undefined> {
  if (!id) return undefined
  return (await dbBotProfiles.where({ id }).first()) ?? load(id)
}

async function load(id: number) {
  try {
    const reply = await UserProvider.instance.getBotProfile(id)
    const persona = await reply.shouldBind(DbBotProfile)
    await persona.save()
    return persona
  } catch (error) {
    debugLog(`The persona ${id} can't be loaded`, { error, tag: 'chat' })
    return undefined
  }
}
