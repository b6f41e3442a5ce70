import { publicUsers } from '../accounts/users.ts'
import { gone } from '../community/gone.ts'
import { postsWithIds } from '../community/posts.ts'
import type { Author } from '../server.ts'
import { type Connection, push } from '../socket/connection.ts'
import { fromStored, toWire } from '../sync/rows.ts'
import type { Version } from '../sync/versions.ts'
import { optionsOf } from './leave-message.ts'

/** The newest message that a phone has. */
interface LastMessage {
  last_time?: string
  last_id?: number
}

/** Phones store rows that come as a change of their tables; the answer only says which messages they were. */
export function sendNewMessages(connection: Connection, last: LastMessage) {
  const messages = messagesAfter(connection, last)
  if (messages.length) push(connection, 'UpdateTableResponse', { data: { ...aroundMessages(connection, messages), DbMessages: messages } })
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

/** The posts and the people that they are about, also posts that are gone. Of himself the reader knows more than others may. */
function aroundMessages(author: Author, messages: Version[]) {
  const options = messages.map(optionsOf)
  const postIds = new Set(options.flatMap(({ post_id }) => post_id ?? []))
  const posts = postsWithIds(author, [...postIds])
  for (const { id } of posts) postIds.delete(id)
  const senders = messages.map(({ user_id }) => Number(user_id ?? 0))
  const ids = new Set([...senders, ...options.flatMap(({ users = [] }) => users), ...posts.map(({ user_id }) => user_id)])
  ids.delete(author.userId)
  return { DbUser: publicUsers(author.server, ids), PostModel: [...posts, ...[...postIds].map((id) => gone(author.server, id))] }
}
