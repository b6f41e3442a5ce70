/*
 * Finds the session for a talk that begins: the one that the data names, else the first live one
 * with a calendar among the user's, else a new one. The answer carries that session together with
 * the notification, which names it by its id.
 */
import { calendarsOf } from '../calendars/of-user.ts'
import type { Author } from '../server.ts'
import { byKind, commit } from '../sync/feed.ts'
import { type Home, openSession, sessionsOf, sessionWithId } from './conversations.ts'

const invitations = ['ChatStartRequest', 'PhoneCallRequest']

/** The assistant begins a talk, which phones must know first: so it comes along. Nothing for any other message. */
export function invite(author: Author, type: string, data: unknown) {
  if (!invitations.includes(type)) return undefined
  // `Object` turns null and undefined into an empty object, so the id is then 0 and no session is
  // looked up.
  const { chat_session_id = 0 } = Object(data) as { chat_session_id?: number }
  const session = commit(author.server, 0, () =>
    chat_session_id ? sessionWithId(author, chat_session_id) : (lastTalk(author) ?? openTalk(author)),
  )
  const notification = [{ type, data: { chat_session_id: session.id } }]
  return { response: 'SyncContextResponse', data: { data: byKind([session]), notification } }
}

const lastTalk = (author: Author) =>
  sessionsOf(author).find(({ version }) => version.chat_type === 'live' && version.calendar_uuid)

function openTalk(author: Author) {
  const { default_calendar } = calendarsOf(author.server, author.userId)
  return openSession(author, { title: '今天过得怎么样？', calendar: default_calendar?.calendar as Home | undefined })
}
