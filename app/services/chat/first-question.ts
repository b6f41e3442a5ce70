import type { Lifetime } from '#app/base/lifetime.ts'
import type { DbChatLogs } from '#app/data/chat/db-chat-logs.ts'
import { WebSocketController } from '#app/link/socket/web-socket-controller.ts'
import { updateIncrementalItemState } from '#app/link/sync/pushes.ts'
import { saveAll } from '#app/store/row.ts'
import { ChatSessionResponse } from './messages/chat.ts'

type Turn = Record<'question' | 'answer', DbChatLogs>

/** For each calendar the answer to the question with which the server opens a conversation. */
const openers = new Map<number, DbChatLogs>()

const isOpening = ({ chatSessionId, isError }: DbChatLogs) => !chatSessionId && !isError

/** A question without a conversation opens one. What is asked until it is there waits and joins it. */
export async function findConversation(turn: Turn, life: Lifetime): Promise<void> {
  const { calendarUuid, ownerId, uuid } = turn.answer
  const first = openers.get(calendarUuid)
  // Somebody else may have used this phone before.
  if (first?.ownerId !== ownerId || first.uuid === uuid || !isOpening(first)) return open(turn, life)
  await settled(first)
  if (first.isError) return findConversation(turn, life)
  await join(turn, first)
}

function open(turn: Turn, life: Lifetime) {
  const { calendarUuid } = turn.answer
  openers.set(calendarUuid, turn.answer)
  const hear = async ({ session, botProfile }: ChatSessionResponse) => {
    if (session?.calendarUuid !== calendarUuid) return
    await join(turn, { chatSessionId: session.remoteId ?? 0, botProfileId: botProfile?.id ?? 0 })
    await Promise.all([updateIncrementalItemState(session), botProfile?.save()])
  }
  life.own(WebSocketController.businessInstance.addListener(ChatSessionResponse, hear))
}

function join({ question, answer }: Turn, { chatSessionId, botProfileId }: Pick<DbChatLogs, 'chatSessionId' | 'botProfileId'>) {
  for (const log of [question, answer]) Object.assign(log, { chatSessionId, botProfileId })
  return saveAll([question, answer])
}

const settled = (first: DbChatLogs) =>
  new Promise<void>((resolve) => {
    const cancel = first.watch(() => {
      if (isOpening(first)) return
      cancel()
      resolve()
    })
  })
