import { isMember } from '../calendars/members.ts'
import type { Step } from '../chores.ts'
import type { Server } from '../server.ts'
import { fromStored, type Row } from './rows.ts'

/** Phones ask for file records in another way. */
export const fileTable = 'DbFileInfo'

/** Puts the row at the end of its readers' streams; `also` is someone who has just ceased to be one. */
export function publish(server: Server, row: Row, also = 0) {
  const readers = [...new Set([...readersOf(server, row), ...(also ? [also] : [])])]
  if (row.kind !== fileTable) for (const reader of readers) append(server, reader, row)
  server.feed.note(row.id, readers)
}

function readersOf({ database: { sql } }: Server, { calendarId, ownerId }: Row) {
  if (!calendarId) return [ownerId]
  return sql.all`SELECT user_id FROM members WHERE calendar_id = ${calendarId}`.map((it) =>
    Number(it.user_id),
  )
}

const append = ({ database: { sql } }: Server, userId: number, { id, kind }: Row) =>
  sql.run`INSERT OR REPLACE INTO changes (user_id, kind, row_id) VALUES (${userId}, ${kind}, ${id})`

/** Rows that are handled at once, in a millisecond or so. */
const fewRows = 200

/** Phones fetch nothing when they join a calendar but what their stream brings: so it brings everything. */
export const fillStream: Step = (server, { userId, targetId: calendarId, done }) => {
  const { sql } = server.database
  const { last } = sql.get`SELECT max(id) AS last FROM (SELECT id FROM rows
    WHERE calendar_id = ${calendarId} AND owner_id = 0 AND id > ${done} ORDER BY id LIMIT ${fewRows})`!
  if (!last || !isMember(server, calendarId, userId)) return undefined
  sql.run`INSERT OR REPLACE INTO changes (user_id, kind, row_id) SELECT ${userId}, kind, id FROM rows
    WHERE calendar_id = ${calendarId} AND owner_id = 0 AND id > ${done} AND id <= ${last} AND kind <> ${fileTable} ORDER BY id`
  return Number(last)
}

/** Takes out what nobody reads any more who has left the calendar. That he has left stays to be read. */
export const clearStream: Step = (server, { userId, targetId: calendarId, done }) => {
  const { sql } = server.database
  const { last } = sql.get`SELECT max(row_id) AS last FROM (SELECT row_id FROM changes
    WHERE user_id = ${userId} AND row_id > ${done} ORDER BY row_id LIMIT ${fewRows})`!
  if (!last || isMember(server, calendarId, userId)) return undefined
  sql.run`DELETE FROM changes WHERE user_id = ${userId} AND row_id > ${done} AND row_id <= ${last} AND row_id IN (
    SELECT id FROM rows WHERE calendar_id = ${calendarId} AND owner_id = 0 AND id > ${done} AND id <= ${last}
    AND NOT (kind = 'DbCalendarUserIndex' AND content ->> 'user_id' = ${userId}))`
  return Number(last)
}

/** What some hundredths of a second are enough for. */
const pageRows = 1000
const pageCharacters = 500_000

export interface Page {
  rows: Row[]
  /** Where the next page begins. */
  position: number
  /** All rows after the asked position, this page included. */
  total: number
}

/** Whoever has left a calendar must not read what is written there later, also while his stream is still being cleared. */
export function readStream({ database: { sql } }: Server, userId: number, kind: string, after: number): Page {
  const page: Page = { rows: [], position: after, total: 0 }
  const changes = sql.iterate`SELECT rows.*, position FROM changes JOIN rows ON rows.id = row_id
    WHERE user_id = ${userId} AND changes.kind = ${kind} AND position > ${after}
    AND (calendar_id = 0 OR calendar_id IN (SELECT calendar_id FROM members WHERE user_id = ${userId})
      OR (rows.kind = 'DbCalendarUserIndex' AND content ->> 'user_id' = ${userId}))
    ORDER BY position LIMIT ${pageRows}`
  let characters = 0
  for (const change of changes) {
    page.rows.push(fromStored(change))
    page.position = Number(change.position)
    characters += String(change.content).length
    if (characters > pageCharacters) break
  }
  page.total = countAfter(sql, userId, kind, after)
  return page
}

export const latestPosition = ({ database: { sql } }: Server) =>
  Number(sql.get`SELECT seq FROM sqlite_sequence WHERE name = 'changes'`?.seq ?? 0)

const countAfter = (sql: Server['database']['sql'], userId: number, kind: string, after: number) =>
  Number(
    sql.get`SELECT count(*) AS count FROM changes
      WHERE user_id = ${userId} AND kind = ${kind} AND position > ${after}`!.count,
  )
