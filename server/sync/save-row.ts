import { addMember, membershipOf, removeMember } from '../calendars/members.ts'
import { newInviteCode, newRelations } from '../calendars/new-rows.ts'
import type { Server } from '../server.ts'
import { fromEpoch, justAfter } from '../time.ts'
import { type Row, rowWithId, writeRow } from './rows.ts'
import { fileTable, publish, removeCalendar } from './streams.ts'
import { revise } from './versions.ts'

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
  if (saved.version.style === 'childrenCalendar') addRelations(server, saved)
  return saved
}

function addRelations(server: Server, { id: calendarId, version: calendar }: Row) {
  for (const version of newRelations(server, calendar)) {
    const place = { calendarId, ownerId: 0, editedAt: version.updated_at }
    const tag = saveRow(server, { ...place, id: 0, kind: 'DbTags', uuid: Number(version.uuid), version })
    server.feed.noteUnasked(tag.id)
  }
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
