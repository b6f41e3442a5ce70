import { calendarOf } from '../calendars/members.ts'
import { refuseUnless } from '../refusal.ts'
import { type Connection, push } from '../socket/connection.ts'
import { byKind, commit } from '../sync/feed.ts'
import { type Row, toWire } from '../sync/rows.ts'
import {
  answerOnce,
  checkQuestion,
  keepTurn,
  messageWithUuid,
  openSession,
  reply,
  sessionWithId,
  sessionWithUuid,
  type Sent,
  type Turn,
} from './conversations.ts'
import { isPrivate } from './mind.ts'
import { persona } from './persona.ts'
import { writing } from './pieces.ts'

/** What a phone asks, with the still empty row that waits for the answer. */
export interface ChatMessage {
  user_log: Sent & { calendar_uuid?: number }
  assistant_log: Sent
  chat_session_id: number
  chat_type: 'live' | 'qa'
  /** Of the calendar, as the phone knows it. */
  storage_mode?: string
}

/**
 * The answer is kept when it is whole: whatever happens to the link, it comes down as all rows do. A question that is
 * sent again gets the answer that it has, or is getting.
 */
export async function converse(connection: Connection, sent: ChatMessage, calendarId: number) {
  const { server, userId, origin } = connection
  checkTurn(sent)
  server.tries.countTexts(userId, sent.user_log.context.length)
  const known = findTurn(connection, sent)
  const home = () => calendarOf(server, userId, calendarId, sent.user_log.calendar_uuid)
  const opened = isOpening(sent) ? [openingSession(connection, sent, home, known)] : []
  for (const session of opened)
    push(connection, 'ChatSessionResponse', { session: toWire(session), bot_profile: persona(origin) })
  const answer = () => answerTurn(connection, sent, home, opened[0]?.id ?? sent.chat_session_id)
  const turn = known ?? (await answerOnce(connection, sent.user_log.uuid!, answer))
  tell(connection, sent, String(turn[1].version.context), true)
  push(connection, 'SyncContextResponse', { data: byKind([...opened, ...turn]), notification: [] })
}

/** Questions have a session from the first; a talk may have none. */
const isOpening = ({ chat_type, chat_session_id }: ChatMessage) => chat_type === 'qa' && !chat_session_id

/** It is there before the answer: what is asked meanwhile joins it. */
function openingSession(connection: Connection, { user_log: { uuid, context } }: ChatMessage, home: () => Row, known?: Turn) {
  if (known) return sessionWithId(connection, Number(known[0].version.chat_session_id))
  const open = () => openSession(connection, { title: context, uuid, calendar: home(), isQuestion: true })
  return sessionWithUuid(connection, uuid!) ?? commit(connection.server, connection.device.id, open)
}

const tell = (connection: Connection, { assistant_log: { uuid } }: ChatMessage, context: string, is_end: boolean) =>
  push(connection, 'ChatReceiveTypingMsg', { context, chat_log_uuid: uuid, is_end })

function checkTurn({ user_log: question, assistant_log: answer }: ChatMessage) {
  const isKnown = [question, answer].every((row) => Number.isSafeInteger(row?.uuid) && row.uuid! > 0)
  refuseUnless(isKnown && question.uuid !== answer.uuid, '无法识别的请求')
  checkQuestion(question.context)
}

function findTurn(connection: Connection, { user_log, assistant_log }: ChatMessage) {
  const [question, answer] = [user_log, assistant_log].map(({ uuid }) => messageWithUuid(connection, uuid!))
  refuseUnless(!question === !answer, '无法识别的请求')
  return question && answer && ([question, answer] as const)
}

async function answerTurn(connection: Connection, sent: ChatMessage, home: () => Row, sessionId: number): Promise<Turn> {
  const { server, device } = connection
  const { user_log: question, assistant_log } = sent
  // The phone may be the first to know that the calendar is private, or the last.
  const mode = isPrivate(sent.storage_mode) && sent.storage_mode
  let context = ''
  const answer = reply(connection, question.context, { sessionId, calendarId: home().id, mode })
  for await (const piece of writing(server.world, answer)) {
    tell(connection, sent, piece, false)
    context += piece
  }
  return commit(server, device.id, () => {
    if (sessionId) sessionWithId(connection, sessionId)
    return keepTurn(connection, { sessionId, calendar: home(), mode, question, answer: { ...assistant_log, context } })
  })
}
