import type { Step } from '../chores.ts'
import { leaveCommunity } from '../community/leaving.ts'
import { membershipOf, removeMember } from '../calendars/members.ts'
import { refuseUnless } from '../refusal.ts'
import { noteFiles } from '../files/file-names.ts'
import { giveUpFilesOf } from '../files/unused-files.ts'
import type { Call, Server } from '../server.ts'
import { saveRow } from '../sync/save-row.ts'
import { revise } from '../sync/versions.ts'
import { endSessions } from './sessions.ts'
import { changeUser, nothingSaved } from './users.ts'

/** At once nobody gets in any more; what was his goes piece by piece. */
export function deleteAccount({ server, userId, params }: Call) {
  refuseUnless(Number(params.user_id) === userId, '只能注销自己的账户')
  changeUser(server, userId, { user_name: '已注销用户', avatar: null, attribute: '{}', is_delete: true, ...nothingSaved })
  endSessions(server, userId)
  server.database.sql.run`UPDATE users SET account = NULL, password = NULL WHERE id = ${userId}`
  void server.chores.begin(server, 'eraseAccount', userId)
  return { result: true }
}

/** Nothing of the user stays but what others share: those calendars go on. */
export const eraseAccount: Step = (server, { userId }) => {
  const isSomeLeft =
    leaveCalendar(server, userId) ||
    eraseRows(server, 0, userId) ||
    leaveCommunity({ server, userId }) ||
    eraseStream(server, userId)
  if (isSomeLeft) return 0
  giveUpFilesOf(server, userId)
  return undefined
}

/** One after the other; false when he is in none any more. One that he had for himself is emptied before. */
function leaveCalendar(server: Server, userId: number) {
  const { sql } = server.database
  const member = sql.get`SELECT calendar_id FROM members WHERE user_id = ${userId}`
  if (!member) return false
  const calendarId = Number(member.calendar_id)
  const other = sql.get`SELECT 1 FROM members WHERE calendar_id = ${calendarId} AND user_id <> ${userId}`
  if (!other && eraseRows(server, calendarId, 0)) return true
  const membership = membershipOf(server, calendarId, userId)
  if (membership) saveRow(server, { ...membership, version: revise(membership.version, { is_delete: true }) })
  removeMember(server, calendarId, userId)
  return true
}

/** Some of them; false when there are none. */
function eraseRows(server: Server, calendarId: number, ownerId: number) {
  const { sql } = server.database
  const rows = sql.all`SELECT id, kind, content FROM rows
    WHERE calendar_id = ${calendarId} AND owner_id = ${ownerId} ORDER BY id LIMIT 50`
  for (const { kind, content } of rows) noteFiles(server, String(kind), String(content))
  const ids = JSON.stringify(rows.map(({ id }) => id))
  sql.run`DELETE FROM changes WHERE row_id IN (SELECT value FROM json_each(${ids}))`
  sql.run`DELETE FROM rows WHERE id IN (SELECT value FROM json_each(${ids}))`
  return rows.length > 0
}

const eraseStream = ({ database: { sql } }: Server, userId: number) =>
  sql.run`DELETE FROM changes WHERE position IN (SELECT position FROM changes WHERE user_id = ${userId} LIMIT 200)`.changes > 0
