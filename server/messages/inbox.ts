import { publicUsers } from '../accounts/users.ts'
import { complete } from '../calendars/new-rows.ts'
import { postsWithIds } from '../community/posts.ts'
import type { Author, Server } from '../server.ts'
import { type Connection, push } from '../socket/connection.ts'
import { fromStored, toWire, writeRow } from '../sync/rows.ts'
import type { Version } from '../sync/versions.ts'
import { fromEpoch, laterThan } from '../time.ts'

const kind = 'DbMessages'

/** What phones make of a message: where it leads, and whose words it shows. */
export interface MessageOptions {
  post_id?: number
  reply_content?: Words
  references_content?: Words
  users?: number[]
}

export interface Words {
  say: string
}

/** The phones that the user has in use then ask for what is new. */
export function leaveMessage(server: Server, userId: number, content: Record<string, unknown>) {
  const updated_at = timeAfterAll(server, userId)
  const version = complete(server.world, { updated_at, ...content, revice_user_id: userId })
  const [uuid, editedAt] = [Number(version.uuid), version.updated_at]
  const row = writeRow(server, { id: 0, kind, uuid, calendarId: 0, ownerId: userId, editedAt, version })
  server.feed.tell(userId, 'ResponseUnreadMessage', { message: toWire(row) })
}

/** Phones ask for what is later than the latest they have. */
function timeAfterAll({ database: { sql }, world }: Server, userId: number) {
  const latest = sql.get`SELECT max(updated_at) AS time FROM rows WHERE kind = 'DbMessages' AND owner_id = ${userId}`
  return laterThan(String(latest?.time ?? ''), fromEpoch(world.now()))
}

/** The newest message that a phone has. */
interface LastMessage {
  last_time?: string
  last_id?: number
}

/** Phones store rows that come as a change of their tables; the answer only says which messages they were. */
export function sendNewMessages(connection: Connection, last: LastMessage) {
  const messages = messagesAfter(connection, last)
  if (messages.length) push(connection, 'UpdateTableResponse', { data: { ...aroundMessages(connection, messages), [kind]: messages } })
  return { messages, count: messages.length }
}

/** A new phone gets the latest ones; nobody looks further back. */
const mostMessages = 1000

/** Several messages may have the same time. */
const messagesAfter = ({ server, userId }: Author, { last_time = '', last_id = Number.MAX_SAFE_INTEGER }: LastMessage) =>
  server.database.sql.all`SELECT * FROM rows WHERE kind = 'DbMessages' AND owner_id = ${userId}
    AND (updated_at, id) > (${last_time}, ${last_id}) ORDER BY updated_at DESC, id DESC LIMIT ${mostMessages}`
    .reverse()
    .map((row) => toWire(fromStored(row)))

/** The posts and the people that they are about. Of himself the reader knows more than others may. */
function aroundMessages(author: Author, messages: Version[]) {
  const options = messages.map(optionsOf)
  const posts = postsWithIds(author, [...new Set(options.flatMap(({ post_id }) => post_id ?? []))])
  const senders = messages.map(({ user_id }) => Number(user_id ?? 0))
  const ids = new Set([...senders, ...options.flatMap(({ users = [] }) => users), ...posts.map(({ user_id }) => user_id)])
  ids.delete(author.userId)
  return { DbUser: publicUsers(author.server, ids), PostModel: posts }
}

const optionsOf = ({ options }: Version) => JSON.parse(String(options ?? '{}')) as MessageOptions
