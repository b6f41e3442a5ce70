import type { Lifetime } from '#app/base/lifetime.ts'
import { getUserId } from '#app/base/login.ts'
import type { DbChatLogs } from '#app/data/chat/db-chat-logs.ts'
import { WebSocketController } from '#app/link/socket/web-socket-controller.ts'
import { updateIncrementalItemState } from '#app/link/sync/pushes.ts'
import { saveAll } from '#app/store/row.ts'
import { ChatSessionResponse } from './messages/chat.ts'

export interface Turn {
  question: DbChatLogs
  /** Empty until the assistant has written it. */
  answer: DbChatLogs
}

/** For each calendar the answer to the question with which the server opens a conversation. */
const openers = new Map<number, DbChatLogs>()

const isOpening = ({ chatSessionId, isError }: DbChatLogs) => !chatSessionId && !isError

/** The answer whose question is opening a conversation just now. */
export function openingIn(calendarUuid: number) {
  const first = openers.get(calendarUuid)
  // Somebody else may have used this phone before.
  return first?.ownerId === getUserId() && isOpening(first) ? first : undefined
}

/** A question without a conversation opens one. What is asked until it is there waits and joins it. */
export async function findConversation(turn: Turn, life: Lifetime, first = openingIn(turn.answer.calendarUuid)): Promise<void> {
  if (!first || first.uuid === turn.answer.uuid) return open(turn, life)
  await settled(first)
  if (first.isError) return findConversation(turn, life)
  await join(turn, first)
}

function open(turn: Turn, life: Lifetime) {
  const { calendarUuid } = turn.answer
  openers.set(calendarUuid, turn.answer)
  const hear = async ({ session, botProfile }: ChatSessionResponse) => {
    if (session?.calendarUuid !== calendarUuid) return
    // Whatever is opened after this is another one.
    cancel()
    await join(turn, { chatSessionId: session.remoteId ?? 0, botProfileId: botProfile?.id ?? 0 })
    await Promise.all([updateIncrementalItemState(session), botProfile?.save()])
  }
  const cancel = life.own(WebSocketController.businessInstance.addListener(ChatSessionResponse, hear))
}

function join({ question, answer }: Turn, { chatSessionId, botProfileId }: Pick<DbChatLogs, 'chatSessionId' | 'botProfileId'>) {
  for (const log of [question, answer]) Object.assign(log, { chatSessionId, botProfileId })
  return saveAll([question, answer])
}

const settled = (first: DbChatLogs) =>
  new Promise<void>((resolve) => {
    if (!isOpening(first)) return resolve()
    const cancel = first.watch(() => {
      if (isOpening(first)) return
      cancel()
      resolve()
    })
  })
