import { calendarsOfUser } from '../limits.ts'
import type { Author, Server } from '../server.ts'
import { refuseUnless } from '../refusal.ts'
import { type Row, rowWithId } from '../sync/rows.ts'

export const isMember = ({ database: { sql } }: Server, calendarId: number, userId: number) =>
  !!sql.get`SELECT 1 FROM members WHERE calendar_id = ${calendarId} AND user_id = ${userId}`

export const calendarIdsOf = ({ server, userId }: Author) =>
  server.database.sql.all`SELECT calendar_id FROM members WHERE user_id = ${userId}`.map(({ calendar_id }) => Number(calendar_id))

/** Before he gets one more. */
export const checkNumber = (author: Author) =>
  refuseUnless(calendarIdsOf(author).length < calendarsOfUser, '日历过多')

/** Who has a calendar in common with the user. */
export const relativesOf = ({ database: { sql } }: Server, userId: number) =>
  sql.all`SELECT DISTINCT other.user_id FROM members JOIN members AS other USING (calendar_id)
    WHERE members.user_id = ${userId} AND other.user_id <> ${userId}`.map(({ user_id }) => Number(user_id))

/** Gives the calendar by its uuid. Its id may be another one's by now, if the server was set back to an earlier copy. */
export function calendarOf(server: Server, userId: number, id: unknown, uuid?: unknown): Row {
  const calendar = uuid ? calendarWithUuid(server, Number(uuid)) : rowWithId(server, Number(id))
  refuseUnless(
    calendar?.kind === 'DbAppsCalendar' && isMember(server, calendar.id, userId),
    '你不是这个日历的成员',
  )
  return calendar
}

const idOf = ({ database: { sql } }: Server, uuid: number) =>
  Number(sql.get`SELECT id FROM rows WHERE kind = 'DbAppsCalendar' AND uuid = ${uuid || 0}`?.id ?? 0)

export const calendarWithUuid = (server: Server, uuid: number) => rowWithId(server, idOf(server, uuid))

/** The membership that the phones have a row of; the maker of a calendar has none at first. */
export function membershipOf(server: Server, calendarId: number, userId: number) {
  const { sql } = server.database
  const member = sql.get`SELECT row_id FROM members WHERE calendar_id = ${calendarId} AND user_id = ${userId}`
  return member?.row_id ? rowWithId(server, Number(member.row_id)) : undefined
}

export const addMember = (
  { database: { sql } }: Server,
  calendarId: number,
  userId: number,
  rowId: number | null,
) =>
  sql.run`INSERT OR REPLACE INTO members (calendar_id, user_id, row_id)
    VALUES (${calendarId}, ${userId}, ${rowId})`

/** False when he wasn't one. */
export const removeMember = ({ database: { sql } }: Server, calendarId: number, userId: number) =>
  sql.run`DELETE FROM members WHERE calendar_id = ${calendarId} AND user_id = ${userId}`.changes === 1
