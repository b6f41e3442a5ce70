import { addMember, membershipOf, removeMember } from '../calendars/members.ts'
import { complete, newInviteCode, newRelations } from '../calendars/new-rows.ts'
import type { Server } from '../server.ts'
import { fromEpoch, justAfter } from '../time.ts'
import { type Row, rowWithId, writeRow } from './rows.ts'
import { fileTable, publish } from './streams.ts'
import { revise, type Version } from './versions.ts'

/** Every change of a row goes through here, so that nobody misses one. */
export function saveRow(server: Server, row: Row): Row {
  const isFileOfCalendar = row.kind === fileTable && row.calendarId > 0
  const saved = writeRow(server, isFileOfCalendar ? dateAnew(server, row) : row)
  if (row.kind === 'DbAppsCalendar' && !row.id) return saveNewCalendar(server, saved)
  if (row.kind === 'DbCalendarUserIndex') return saveMembership(server, saved)
  publish(server, saved)
  return saved
}

export const saveNew = (server: Server, kind: string, version: Version, calendarId: number) =>
  saveRow(server, {
    id: 0,
    kind,
    uuid: Number(version.uuid),
    calendarId,
    ownerId: 0,
    editedAt: version.updated_at,
    version,
  })

/** A row that nobody asked for: the phone whose request led to it hears of it, too. */
export function addUnasked(server: Server, kind: string, row: Record<string, unknown>, calendarId: number) {
  const saved = saveNew(server, kind, complete(server.world, row), calendarId)
  server.feed.noteUnasked(saved.id)
  return saved
}

export function changeUnasked(server: Server, row: Row, changes: Record<string, unknown>) {
  const version = revise(row.version, changes)
  if (version === row.version) return
  server.feed.noteUnasked(row.id)
  saveRow(server, { ...row, version })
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
  const relations = saved.version.style === 'childrenCalendar' ? newRelations(saved.version) : []
  for (const tag of relations) addUnasked(server, 'DbTags', tag, saved.id)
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
    void server.chores.begin(server, 'clearStream', memberId, calendarId)
  }
  publish(server, membership, memberId)
  return membership
}

/** Whoever knew the old code can't come in with it any more. */
export const renewInviteCode = (server: Server, calendarId: number) =>
  changeUnasked(server, rowWithId(server, calendarId)!, { invite_code: newInviteCode(server.world) })
