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

/** Nothing of the user stays but what others share: those calendars go on. */
export function deleteAccount({ server, userId, params }: Call) {
  refuseUnless(Number(params.user_id) === userId, '只能注销自己的账户')
  const { sql } = server.database
  const calendars = sql.all`SELECT calendar_id FROM members WHERE user_id = ${userId}`
  for (const { calendar_id } of calendars) leave(server, Number(calendar_id), userId)
  erase(server, 0, userId)
  leaveCommunity({ server, userId })
  sql.run`DELETE FROM changes WHERE user_id = ${userId}`
  changeUser(server, userId, { user_name: '已注销用户', avatar: null, attribute: '{}', is_delete: true, ...nothingSaved })
  endSessions(server, userId)
  sql.run`UPDATE users SET account = NULL, password = NULL WHERE id = ${userId}`
  giveUpFilesOf(server, userId)
  return { result: true }
}

function leave(server: Server, calendarId: number, userId: number) {
  const membership = membershipOf(server, calendarId, userId)
  if (membership) saveRow(server, { ...membership, version: revise(membership.version, { is_delete: true }) })
  removeMember(server, calendarId, userId)
  const others = server.database.sql.get`SELECT 1 FROM members WHERE calendar_id = ${calendarId}`
  if (!others) erase(server, calendarId, 0)
}

function erase(server: Server, calendarId: number, ownerId: number) {
  const { sql } = server.database
  const rows = sql.iterate`SELECT kind, content FROM rows
    WHERE calendar_id = ${calendarId} AND owner_id = ${ownerId} AND content LIKE '%upload%'`
  for (const { kind, content } of rows) noteFiles(server, String(kind), String(content))
  sql.run`DELETE FROM changes WHERE row_id IN (
    SELECT id FROM rows WHERE calendar_id = ${calendarId} AND owner_id = ${ownerId})`
  sql.run`DELETE FROM rows WHERE calendar_id = ${calendarId} AND owner_id = ${ownerId}`
}
