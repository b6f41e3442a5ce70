import { addMember, membershipOf, removeMember } from '../calendars/members.ts'
import { newInviteCode } from '../calendars/new-rows.ts'
import { fromEpoch, isWallTime, justAfter } from '../time.ts'
import { Refusal, refuseUnless } from '../refusal.ts'
import type { Author, Server } from '../server.ts'
import { claim } from './claims.ts'
import { type Row, rowWithId, writeRow } from './rows.ts'
import { fileTable, publish, removeCalendar } from './streams.ts'
import { inShort, revise, settle, type Version } from './versions.ts'

/** Rows that a phone stores without a save have no time: any edit is later. */
const never = '1970-01-01 00:00:00.000000'

/** Takes a row that a phone sends and gives the one that stands. */
export function acceptRow(author: Author, kind: string, row: Version): Row {
  const sent: Version = { ...row, updated_at: row.updated_at ?? never }
  refuseUnless(Number.isSafeInteger(sent.uuid) && Number(sent.uuid) > 0, '缺少编号')
  refuseUnless(isWallTime(sent.updated_at), '修改时间格式错误')
  const { place, stored, fixed } = claim(author, kind, sent)
  const version = settle(stored, sent)
  if (stored && version === stored.version) return stored
  if (kind === 'DbTags') checkName(author.server, place.calendarId, stored?.id ?? 0, version)
  const { calendarId, ownerId } = place
  const known = { id: stored?.id ?? 0, kind, uuid: Number(sent.uuid), calendarId, ownerId }
  const edited = { editedAt: sent.updated_at, edit: inShort(sent) }
  return saveRow(author.server, { ...known, ...edited, version: revise(version, fixed) })
}

/** Every change of a row goes through here, so that nobody misses one. */
export function saveRow(server: Server, row: Row): Row {
  const saved = writeRow(server, row.kind === fileTable ? dateAnew(server, row) : row)
  if (row.kind === 'DbAppsCalendar' && !row.id) return saveNewCalendar(server, saved)
  if (row.kind === 'DbCalendarUserIndex') return saveMembership(server, saved)
  publish(server, saved)
  return saved
}

/**
 * Phones ask for the files' records later than the latest they have. So one is dated when it arrives, after all others
 * of its calendar: one that a phone made last week would be overlooked.
 */
function dateAnew({ database: { sql }, world }: Server, row: Row): Row {
  const latest = sql.get`SELECT max(updated_at) AS time FROM rows
    WHERE calendar_id = ${row.calendarId} AND kind = ${fileTable}`
  const times = [fromEpoch(world.now()), row.version.updated_at, latest?.time ? justAfter(String(latest.time)) : '']
  return { ...row, version: { ...row.version, updated_at: times.sort().at(-1)! } }
}

/** A calendar lies in itself: that's how its members get to know it. */
function saveNewCalendar(server: Server, calendar: Row) {
  server.database.sql.run`UPDATE rows SET calendar_id = id WHERE id = ${calendar.id}`
  addMember(server, calendar.id, Number(calendar.version.user_id), null)
  const saved = { ...calendar, calendarId: calendar.id }
  publish(server, saved)
  return saved
}

function saveMembership(server: Server, membership: Row) {
  const { id, calendarId, version } = membership
  const memberId = Number(version.user_id)
  const { id: currentId } = membershipOf(server, calendarId, memberId) ?? membership
  if (!version.is_delete) addMember(server, calendarId, memberId, id)
  // Whoever was invited again has another place by now.
  else if (currentId === id) {
    if (removeMember(server, calendarId, memberId)) renewInviteCode(server, calendarId)
    removeCalendar(server, memberId, calendarId)
  }
  publish(server, membership, memberId)
  return membership
}

/** Whoever knew the old code can't come in with it any more. */
export function renewInviteCode(server: Server, calendarId: number) {
  const calendar = rowWithId(server, calendarId)!
  server.feed.noteUnasked(calendarId)
  saveRow(server, { ...calendar, version: revise(calendar.version, { invite_code: newInviteCode(server.world) }) })
}

/** Phones know this text and take over the tag that has the name. */
function checkName(
  { database: { sql } }: Server,
  calendarId: number,
  id: number,
  { name, is_delete }: Version,
) {
  if (is_delete) return
  const other = sql.get`SELECT 1 FROM rows WHERE kind = 'DbTags' AND calendar_id = ${calendarId}
    AND content ->> 'name' = ${String(name)} AND id <> ${id} AND NOT content ->> 'is_delete'`
  if (other) throw new Refusal('tag exists')
}
