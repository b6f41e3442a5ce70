import { calendarOf } from '../calendars/members.ts'
import { refuseUnless } from '../refusal.ts'
import { type Connection, push } from '../socket/connection.ts'
import { byKind, commit } from '../sync/feed.ts'
import { type Row, toWire } from '../sync/rows.ts'
import { keepTurn, messageWithUuid, openSession, sessionWithId, type Sent } from './conversations.ts'
import { persona } from './persona.ts'
import { writing } from './pieces.ts'
import { recollect } from './recollection.ts'

/** What a phone asks, with the still empty row that waits for the answer. */
export interface ChatMessage {
  user_log: Sent & { calendar_uuid?: number }
  assistant_log: Sent
  chat_session_id: number
  chat_type: 'live' | 'qa'
}

/**
 * Question and answer are kept before a word is told: whatever happens to the link, they come down as all rows do.
 * A question that is sent again gets the answer that it has.
 */
export async function converse(connection: Connection, sent: ChatMessage, calendarId: number) {
  const { server, userId, origin } = connection
  checkTurn(sent)
  server.tries.countTexts(userId, sent.user_log.context.length)
  const known = findTurn(connection, sent)
  const turn = known ?? (await answerTurn(connection, sent, calendarId))
  const opened = isOpening(sent) ? [sessionWithId(connection, Number(turn[0].version.chat_session_id))] : []
  for (const session of opened)
    push(connection, 'ChatSessionResponse', { session: toWire(session), bot_profile: persona(origin) })
  await tellAnswer(connection, turn[1], !known)
  push(connection, 'SyncContextResponse', { data: byKind([...opened, ...turn]), notification: [] })
}

/** Questions have a session from the first; a talk may have none. */
const isOpening = ({ chat_type, chat_session_id }: ChatMessage) => chat_type === 'qa' && !chat_session_id

async function tellAnswer(connection: Connection, { uuid, version }: Row, isWritten: boolean) {
  const tell = (context: string, is_end: boolean) =>
    push(connection, 'ChatReceiveTypingMsg', { context, chat_log_uuid: uuid, is_end })
  const whole = String(version.context)
  if (isWritten) for await (const piece of writing(connection.server.world, whole)) tell(piece, false)
  tell(whole, true)
}

function checkTurn({ user_log: question, assistant_log: answer }: ChatMessage) {
  const isKnown = [question, answer].every((row) => Number.isSafeInteger(row?.uuid) && row.uuid! > 0)
  refuseUnless(isKnown && question.uuid !== answer.uuid, '无法识别的请求')
  refuseUnless(typeof question.context === 'string' && question.context.trim(), '请先写下问题')
}

function findTurn(connection: Connection, { user_log, assistant_log }: ChatMessage) {
  const [question, answer] = [user_log, assistant_log].map(({ uuid }) => messageWithUuid(connection, uuid!))
  refuseUnless(!question === !answer, '无法识别的请求')
  return question && answer && ([question, answer] as const)
}

async function answerTurn(connection: Connection, sent: ChatMessage, calendarId: number) {
  const { server, device, userId } = connection
  const { user_log: question, assistant_log, chat_session_id } = sent
  const home = () => calendarOf(server, userId, calendarId, question.calendar_uuid)
  const answer = { ...assistant_log, context: await recollect(connection, question.context, home().id) }
  return commit(server, device.id, () => {
    const known = findTurn(connection, sent)
    if (known) return known
    const calendar = home()
    const open = () => openSession(connection, { title: question.context, calendar, isQuestion: true })
    const session = isOpening(sent) ? open() : chat_session_id ? sessionWithId(connection, chat_session_id) : undefined
    return keepTurn(connection, { sessionId: session?.id ?? 0, calendar, question, answer })
  })
}
