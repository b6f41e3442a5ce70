import { refuseUnless } from '../refusal.ts'
import type { Call } from '../server.ts'
import { acceptRow } from '../sync/accept.ts'
import type { Row } from '../sync/rows.ts'
import { rowWithId, toWire } from '../sync/rows.ts'
import { appendCalendar } from '../sync/streams.ts'
import { isMember, membershipOf } from './members.ts'
import { complete, newMembership } from './new-rows.ts'
import { saveNew } from './of-user.ts'

/** Shown before joining: to members, or to whoever has the code. */
export function getCalendar(call: Call) {
  const { calendar_id, invite_code = '' } = call.params
  const code = invite_code.split('-').at(-1)!
  return { calendar: toWire(openCalendar(call, Number(calendar_id), code)) }
}

/** A second try, after a lost reply, gives the same membership. */
export function joinCalendar(call: Call) {
  const { server, userId } = call
  const [id, code] = (call.params.invite_code ?? '').split('-')
  const calendar = openCalendar(call, Number(id), code ?? '')
  const known = membershipOf(server, calendar.id, userId)
  if (known) return toWire(known)
  const membership = newMembership(server, userId, calendar.uuid, true)
  const saved = saveNew(server, 'DbCalendarUserIndex', membership, calendar.id)
  appendCalendar(server, userId, calendar.id)
  return toWire(saved)
}

export function createCalendar(call: Call) {
  const { world } = call.server
  const calendar = acceptRow(
    call,
    'DbAppsCalendar',
    complete(world, JSON.parse(call.params.calendar ?? '{}')),
  )
  const home = { calendar_uuid: calendar.uuid, calendar_id: calendar.id }
  const member = { ...JSON.parse(call.params.apps_user ?? '{}'), ...home }
  return {
    calendar: toWire(calendar),
    apps_user: toWire(acceptRow(call, 'DbCalendarUserIndex', complete(world, member))),
  }
}

/** Four digits are soon guessed, so wrong ones are counted for the user and for the calendar. */
function openCalendar({ server, userId }: Call, id: number, code: string): Row {
  const { limits } = server
  if (isMember(server, id, userId)) return rowWithId(server, id)!
  const [byUser, ofCalendar] = [`invite by ${userId}`, `invite to ${id}`]
  const blocked = limits.reached(byUser, 10, 60) || limits.reached(ofCalendar, 50, 60)
  refuseUnless(!blocked, '尝试次数过多，请稍后再试')
  const calendar = rowWithId(server, id)
  const opens = calendar && isOpen(calendar) && calendar.version.invite_code === code
  if (!opens) for (const what of [byUser, ofCalendar]) limits.count(what)
  refuseUnless(opens, '邀请码错误')
  return calendar
}

const isOpen = ({ kind, version }: Row) =>
  kind === 'DbAppsCalendar' && !version.is_delete && !!version.invite_code
