import { complete } from '../calendars/new-rows.ts'
import type { Step } from '../chores.ts'
import type { Server } from '../server.ts'
import { fromStored, toWire, writeRow } from '../sync/rows.ts'
import { revise, type Version } from '../sync/versions.ts'
import { fromEpoch, laterThan } from '../time.ts'

/** What phones make of a message: where it leads, and whose words it shows. */
export interface MessageOptions {
  post_id?: number
  /** The comment that it tells of. */
  comment_id?: number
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
  const row = writeRow(server, { id: 0, kind: 'DbMessages', uuid, calendarId: 0, ownerId: userId, editedAt, version })
  server.feed.tell(userId, 'ResponseUnreadMessage', { message: toWire(row) })
}

/** The post was deleted: some of the messages about it at a time. */
export const dropQuotes: Step = (server, { targetId: postId, done }) => {
  const about = server.database.sql.all`SELECT * FROM rows
    WHERE kind = 'DbMessages' AND (content ->> 'options') ->> 'post_id' = ${postId} AND id > ${done} ORDER BY id LIMIT 50`
  dropQuotesIn(server, about)
  return about.length ? Number(about.at(-1)!.id) : undefined
}

export const dropQuotesOf = (server: Server, commentIds: number[]) =>
  dropQuotesIn(server, server.database.sql.all`SELECT rows.* FROM json_each(${JSON.stringify(commentIds)})
    CROSS JOIN rows ON kind = 'DbMessages' AND (content ->> 'options') ->> 'comment_id' = value ORDER BY rows.id`)

/** Messages about what is gone keep their place in the inbox, but quote nothing any more; phones get them like new ones. */
function dropQuotesIn(server: Server, stored: unknown[]) {
  const messages = stored.map(fromStored)
  for (const message of messages) {
    const { reply_content, references_content, ...options } = optionsOf(message.version)
    writeRow(server, { ...message, version: revise(message.version, { options: JSON.stringify(options) }) })
    server.database.sql.run`UPDATE rows SET updated_at = ${timeAfterAll(server, message.ownerId)} WHERE id = ${message.id}`
  }
  for (const userId of new Set(messages.map(({ ownerId }) => ownerId))) server.feed.tell(userId, 'ResponseUnreadMessage', {})
}

/** Phones ask for what is later than the latest they have. */
function timeAfterAll({ database: { sql }, world }: Server, userId: number) {
  const latest = sql.get`SELECT max(updated_at) AS time FROM rows WHERE kind = 'DbMessages' AND owner_id = ${userId}`
  return laterThan(String(latest?.time ?? ''), fromEpoch(world.now()))
}

export const optionsOf = ({ options }: Version) => JSON.parse(String(options ?? '{}')) as MessageOptions
