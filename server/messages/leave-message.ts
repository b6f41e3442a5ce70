import { complete } from '../calendars/new-rows.ts'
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

/**
 * The post was deleted, or only these of its comments. Messages about it keep their place in the inbox, but quote nothing
 * any more; phones get them like new ones.
 */
export function dropQuotes(server: Server, postId: number, commentIds?: number[]) {
  const { sql } = server.database
  const about = sql.all`SELECT * FROM rows WHERE kind = 'DbMessages' AND (content ->> 'options') ->> 'post_id' = ${postId}`
  const readers = new Set<number>()
  for (const message of about.map(fromStored)) {
    const { reply_content, references_content, ...options } = optionsOf(message.version)
    if (commentIds && !commentIds.includes(options.comment_id ?? 0)) continue
    writeRow(server, { ...message, version: revise(message.version, { options: JSON.stringify(options) }) })
    sql.run`UPDATE rows SET updated_at = ${timeAfterAll(server, message.ownerId)} WHERE id = ${message.id}`
    readers.add(message.ownerId)
  }
  for (const userId of readers) server.feed.tell(userId, 'ResponseUnreadMessage', {})
}

/** Phones ask for what is later than the latest they have. */
function timeAfterAll({ database: { sql }, world }: Server, userId: number) {
  const latest = sql.get`SELECT max(updated_at) AS time FROM rows WHERE kind = 'DbMessages' AND owner_id = ${userId}`
  return laterThan(String(latest?.time ?? ''), fromEpoch(world.now()))
}

export const optionsOf = ({ options }: Version) => JSON.parse(String(options ?? '{}')) as MessageOptions
