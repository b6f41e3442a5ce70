import { isMember } from '../calendars/members.ts'
import { rowsAtOnce } from '../limits.ts'
import { reading, refuseUnless } from '../refusal.ts'
import type { Call } from '../server.ts'

/** A version that a phone and the server both had once. */
type Known = [table: string, id: number, uuid: number, updatedAt: string]

const toVersion = ([table, id, uuid, updatedAt]: Known) => ({
  table: String(table),
  id: Number(id),
  uuid: Number(uuid),
  updatedAt: String(updatedAt),
})

/**
 * Which of these aren't here, nor any later one: the server may have been set back to an earlier copy of its data. Nobody
 * learns when something was changed in a calendar that he has left.
 */
export function findLost({ server, userId, params }: Call) {
  const versions = reading(() => (JSON.parse(params.versions ?? '[]') as Known[]).map(toVersion))
  refuseUnless(versions.length <= rowsAtOnce, '一次查询的内容过多')
  const mayRead = (calendarId: number) => !calendarId || isMember(server, calendarId, userId)
  const lost = versions.flatMap(({ table, id, uuid, updatedAt }) => {
    const row = server.database.sql.get`SELECT updated_at, calendar_id FROM rows
      WHERE id = ${id} AND kind = ${table} AND uuid = ${uuid}`
    const isHere = row && (String(row.updated_at) >= updatedAt || !mayRead(Number(row.calendar_id)))
    return isHere ? [] : [{ table, id, uuid, is_gone: !row }]
  })
  return { lost }
}
