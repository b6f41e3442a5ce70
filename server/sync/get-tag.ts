/*
 * Finds a tag by its name within one calendar and answers with the row in the form phones get.
 */
import { calendarOf } from '../calendars/members.ts'
import { refuseUnless } from '../refusal.ts'
import type { Call } from '../server.ts'
import { fromStored, toWire } from './rows.ts'
import type { Version } from './versions.ts'

/** The tag that already has the name: phones take it over when theirs was refused. */
export function getTag({ server, userId, params }: Call) {
  const { name, calendar_id, calendar_uuid } = JSON.parse(params.tag ?? '{}') as Version
  const calendar = calendarOf(server, userId, calendar_id, calendar_uuid)
  const { sql } = server.database
  // Deleted tags may share the name. SQLite sorts false (0) before true (1), so one that still
  // stands comes first, then the latest.
  const tag = sql.get`SELECT * FROM rows WHERE kind = 'DbTags' AND calendar_id = ${calendar.id}
    AND content ->> 'name' = ${String(name)} ORDER BY content ->> 'is_delete', updated_at DESC`
  refuseUnless(tag, '没有找到这个标签')
  return { tag: toWire(fromStored(tag)) }
}
