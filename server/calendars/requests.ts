/*
 * Answers the requests to look at, join and create calendars. Looking and joining both pass
 * through `openCalendar`, which lets members in without a code and counts the tries of others.
 * Joining then saves a membership and waits until the stream is filled, while creating sends both
 * rows through `acceptRow`. Joining and creating first look for what an earlier try left, so that
 * repeating them is harmless.
 */
import { triesOfShortCode } from '../limits.ts'
import { refuseUnless } from '../refusal.ts'
import type { Call, Server } from '../server.ts'
import { acceptRow } from '../sync/accept.ts'
import { commit } from '../sync/feed.ts'
import { type Row, rowWithId, toWire } from '../sync/rows.ts'
import { renewInviteCode, saveNew } from '../sync/save-row.ts'
import { checkNumber, isMember, membershipOf } from './members.ts'
import { complete, newMembership } from './new-rows.ts'

/** Shown before joining: to members, or to whoever has the code. */
export function getCalendar(call: Call) {
  const { calendar_id, invite_code = '' } = call.params
  // Takes what follows the last dash, so both "12-12345678" and a bare "12345678" give "12345678".
  const code = invite_code.split('-').at(-1)!
  return { calendar: toWire(openCalendar(call, Number(calendar_id), code)) }
}

/** A second try, after a lost reply, gives the same membership. */
export async function joinCalendar(call: Call) {
  const { server, userId, device } = call
  const [id, code] = (call.params.invite_code ?? '').split('-')
  const calendar = openCalendar(call, Number(id), code ?? '')
  const known = membershipOf(server, calendar.id, userId)
  // Comes before the number is checked, so a repeated request succeeds even for a user who has
  // reached the limit.
  if (known) return toWire(known)
  checkNumber(call)
  // `letIn` wraps its promise in an object, so the commit ends without waiting for the stream;
  // only the reply waits.
  const { saved, filled } = commit(server, device.id, () => letIn(server, userId, calendar))
  await filled
  return toWire(saved)
}

function letIn(server: Server, userId: number, calendar: Row) {
  const membership = newMembership(server, userId, calendar.uuid, true)
  const saved = saveNew(server, 'DbCalendarUserIndex', membership, calendar.id)
  server.feed.noteUser(userId)
  return { saved, filled: server.chores.begin(server, 'fillStream', userId, calendar.id) }
}

/** A second try, after a lost reply, changes the calendar that the first one made. */
export function createCalendar(call: Call) {
  const { server, userId } = call
  const sent = JSON.parse(call.params.calendar ?? '{}')
  // Without a time there is nothing to find an earlier try by, and the uuid sent is used.
  const made = sent.created_at ? madeAt(server, userId, sent.created_at) : undefined
  const calendar = acceptRow(call, 'DbAppsCalendar', complete(server.world, { ...sent, uuid: made?.uuid ?? sent.uuid }))
  const place = membershipOf(server, calendar.id, userId)
  // Spread last below, so these override whatever calendar the phone named. The uuid of an
  // existing place makes the row a change of it, not a second one.
  const home = { calendar_uuid: calendar.uuid, calendar_id: calendar.id, ...(place && { uuid: place.uuid }) }
  const member = { ...JSON.parse(call.params.apps_user ?? '{}'), ...home }
  return {
    calendar: toWire(calendar),
    apps_user: toWire(acceptRow(call, 'DbCalendarUserIndex', complete(server.world, member))),
  }
}

/** One moment is enough to know a calendar by: phones never give the same time twice. */
function madeAt(server: Server, userId: number, time: unknown) {
  const calendar = server.database.sql.get`SELECT rows.id FROM members JOIN rows ON rows.id = members.calendar_id
    WHERE members.user_id = ${userId} AND content ->> 'user_id' = ${userId}
    AND content ->> 'created_at' = ${String(time)} AND NOT content ->> 'is_delete'`
  return calendar && rowWithId(server, Number(calendar.id))
}

function openCalendar({ server, userId, address }: Call, id: number, code: string): Row {
  if (isMember(server, id, userId)) return rowWithId(server, id)!
  // Counted before the code is checked and taken back only on success, so a refusal leaves the try
  // counted.
  const takeBack = server.tries.count('wrongInvitations', { one: String(userId), address })
  const calendar = rowWithId(server, id)
  // Has to come before the refusal, which throws.
  if (calendar && isOpen(calendar) && calendar.version.invite_code !== code) noteWrongCode(server, calendar)
  // An unknown id, a deleted calendar and a wrong code all get the same words, which don't tell
  // whether the calendar exists.
  refuseUnless(calendar && isOpen(calendar) && calendar.version.invite_code === code, '邀请码错误')
  takeBack()
  return calendar
}

/** Long codes stay: whoever knows a calendar's number could keep spoiling what the family was told. */
function noteWrongCode(server: Server, { id, version }: Row) {
  if (String(version.invite_code).length >= 8) return
  const times = server.tries.add(`wrong codes of calendar ${id}`, 1)
  // The new code has eight digits, so the check above ends the counting for this calendar.
  if (times % triesOfShortCode === 0) commit(server, 0, () => renewInviteCode(server, id))
}

/**
 * An empty code opens nothing, even when the request sends none either.
 */
const isOpen = ({ kind, version }: Row) =>
  kind === 'DbAppsCalendar' && !version.is_delete && !!version.invite_code
