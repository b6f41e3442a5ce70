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
    eraseRow(server, 0, userId) ||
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
  if (!other && eraseRow(server, calendarId, 0)) return true
  const membership = membershipOf(server, calendarId, userId)
  if (membership) saveRow(server, { ...membership, version: revise(membership.version, { is_delete: true }) })
  removeMember(server, calendarId, userId)
  return true
}

/** One of them, as it may show thousands of files; false when there is none. */
function eraseRow(server: Server, calendarId: number, ownerId: number) {
  const { sql } = server.database
  const row = sql.get`SELECT id, kind, content FROM rows
    WHERE calendar_id = ${calendarId} AND owner_id = ${ownerId} ORDER BY id LIMIT 1`
  if (!row) return false
  noteFiles(server, String(row.kind), String(row.content))
  sql.run`DELETE FROM changes WHERE row_id = ${row.id!}`
  sql.run`DELETE FROM rows WHERE id = ${row.id!}`
  return true
}

const eraseStream = ({ database: { sql } }: Server, userId: number) =>
  sql.run`DELETE FROM changes WHERE position IN (SELECT position FROM changes WHERE user_id = ${userId} LIMIT 200)`.changes > 0
