import { complete } from '../calendars/new-rows.ts'
import type { Author, Server } from '../server.ts'
import { type Connection, push } from '../socket/connection.ts'
import { fromStored, toWire, writeRow } from '../sync/rows.ts'
import type { Version } from '../sync/versions.ts'

const kind = 'DbMessages'

/** Gives the message as phones get it. */
export function leaveMessage(server: Server, userId: number, message: Record<string, unknown>): Version {
  const version = complete(server.world, { ...message, revice_user_id: userId })
  const [uuid, editedAt] = [Number(version.uuid), version.updated_at]
  return toWire(writeRow(server, { id: 0, kind, uuid, calendarId: 0, ownerId: userId, editedAt, version }))
}

/** The newest message that a phone has. */
interface LastMessage {
  last_time?: string
  last_id?: number
}

/** Phones store rows that come as a change of their table; the answer only says which they were. */
export function sendNewMessages(connection: Connection, last: LastMessage) {
  const messages = messagesAfter(connection, last)
  if (messages.length) push(connection, 'UpdateTableResponse', { data: { [kind]: messages } })
  return { messages, count: messages.length }
}

/** Several messages may have the same time. */
const messagesAfter = ({ server, userId }: Author, { last_time = '', last_id = 0 }: LastMessage) =>
  server.database.sql.all`SELECT * FROM rows WHERE kind = ${kind} AND calendar_id = 0 AND owner_id = ${userId}
    AND (updated_at, id) > (${last_time}, ${last_id}) ORDER BY updated_at, id`.map((row) => toWire(fromStored(row)))
