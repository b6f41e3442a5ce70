import type { DbBotProfile } from '#app/data/chat/db-bot-profile.ts'
import type { DbChatSession } from '#app/data/chat/db-chat-session.ts'

/** With whom, and about what, the user talks; nothing of it begins a talk without a session. */
export interface LiveChatArguments {
  /** The server's id. */
  chatSessionId?: number
  botProfileId?: number
  botProfile?: DbBotProfile
  chatSession?: DbChatSession
  /** What the assistant says first. */
  openingLine?: string
}

export const talkOf = (chatSession: DbChatSession, openingLine = chatSession.prompt): LiveChatArguments => ({
  chatSession,
  openingLine,
  chatSessionId: chatSession.talkId,
  botProfileId: chatSession.promptId,
})
