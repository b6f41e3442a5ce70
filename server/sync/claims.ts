import { isSyncTable, tableOwners } from '#protocol/synced-tables.ts'
import { entryIdsOf } from '../assistant/entries.ts'
import { foundFields } from '../assistant/found-fields.ts'
import { findIn } from '../assistant/record-findings.ts'
import { followHand, saveRecord } from '../assistant/save-record.ts'
import { calendarOf, calendarWithUuid, checkNumber, isMember, membershipOf } from '../calendars/members.ts'
import { newInviteCode } from '../calendars/new-rows.ts'
import { finishTask } from '../community/growth/rewards.ts'
import { refuseUnless } from '../refusal.ts'
import type { Author, Server } from '../server.ts'
import { type Place, type Row, rowAt } from './rows.ts'
import type { Version } from './versions.ts'

/** What a sent row may become. */
interface Claim {
  place: Place
  stored?: Row
  /** Fields that the sender doesn't decide. */
  fixed: Record<string, unknown>
  /** What stores the row, if others are made of it. */
  save?(server: Server, row: Row): Row
}

type Claimer = (author: Author, kind: string, sent: Version) => Claim

/** Finds the stored row and checks that the sender may write it. */
export const claim: Claimer = (author, kind, sent) => claimerOf(kind)(author, kind, sent)

const claimerOf = (kind: string) =>
  claimers[kind] ?? (isSyncTable(kind) && tableOwners[kind] === 'user' ? claimOwn : claimShared)

const claimShared: Claimer = ({ server, userId }, kind, sent) => {
  const calendar = calendarOf(server, userId, sent.calendar_id, sent.calendar_uuid)
  const place = { calendarId: calendar.id, ownerId: 0 }
  const stored = rowAt(server, kind, sent, place)
  const author = stored ? stored.version.user_id : makerOf(server, calendar.id, sent, userId)
  return { place, stored, fixed: { ...('user_id' in { ...stored?.version, ...sent } && { user_id: author }), ...homeOf(sent, calendar) } }
}

/** What its words say is read anew. An entry of the account book goes with its record, whatever is written in it meanwhile. */
const claimRecord: Claimer = (author, kind, sent) => {
  const { server } = author
  const { place, stored, fixed } = claimShared(author, kind, sent)
  const findings = findIn(server, place.calendarId, sent)
  if (findings) Object.assign(fixed, foundFields(sent, findings, entryIdsOf(server, stored?.id)))
  const save: Claim['save'] = (server, row) => {
    const saved = saveRecord(server, row, findings, stored)
    finishTask(author, sent)
    return followHand(server, saved)
  }
  return { place, stored, fixed, save }
}

/** In a chat the assistant writes, too. */
const claimOwn: Claimer = ({ server, userId }, kind, sent) => {
  const place = { calendarId: 0, ownerId: userId }
  const fixed = kind === 'DbChatLogs' ? {} : { user_id: userId }
  return { place, stored: rowAt(server, kind, sent, place), fixed }
}

/**
 * Members may change what a calendar shows; whose it is and whether it goes is its owner's. Only the server changes
 * the code that lets others in, and what makes a calendar its owner's main one stays.
 */
const claimCalendar: Claimer = (author, _kind, sent) => {
  const { server, userId } = author
  const stored = calendarWithUuid(server, Number(sent.uuid))
  if (!stored) refuseUnless(!sent.user_id || sent.user_id === userId, '你不是这个日历的成员')
  if (!stored) {
    checkNumber(author)
    const fixed = { user_id: userId, is_can_delete: true, invite_code: newInviteCode(server.world) }
    return { place: { calendarId: 0, ownerId: 0 }, fixed }
  }
  refuseUnless(isMember(server, stored.id, userId), '你不是这个日历的成员')
  const { user_id, is_can_delete, invite_code, is_delete, style } = stored.version
  const fixed = { user_id, is_can_delete, invite_code }
  if (user_id !== userId) Object.assign(fixed, { is_delete })
  if (!is_can_delete) Object.assign(fixed, { is_delete: false, style })
  return { place: stored, stored, fixed }
}

/**
 * A membership is its member's; the calendar's owner can end it, and nobody can end the owner's. One that has ended stays
 * so: whoever comes again was invited again. What they have changed on a phone that somebody else uses by now waits there
 * until they are back.
 */
const claimMembership: Claimer = ({ server, userId }, kind, sent) => {
  const calendar = calendarOf(server, userId, sent.calendar_id, sent.calendar_uuid)
  const place = { calendarId: calendar.id, ownerId: 0 }
  const stored = rowAt(server, kind, sent, place)
  const ownerId = calendar.version.user_id
  if (!stored) refuseUnless(!membershipOf(server, calendar.id, userId), '请用邀请码加入日历')
  const memberId = stored ? stored.version.user_id : userId
  if (stored && memberId !== userId && ownerId !== userId) {
    refuseUnless(sent.updated_at <= stored.version.updated_at, '只有日历的主人和成员自己能修改')
    return { place, stored, fixed: stored.version }
  }
  const fixed = { user_id: memberId, calendar_uuid: calendar.uuid }
  if (memberId === ownerId) Object.assign(fixed, { is_delete: false })
  else if (stored?.version.is_delete) Object.assign(fixed, { is_delete: true })
  return { place, stored, fixed }
}

/** Pictures of a user lie in no calendar. */
const claimFile: Claimer = (author, kind, sent) =>
  (sent.calendar_id ? claimShared : claimOwn)(author, kind, sent)

const claimers: Record<string, Claimer> = {
  DbAppsCalendar: claimCalendar,
  DbCalendarUserIndex: claimMembership,
  DbFileInfo: claimFile,
  DbMenstruation: claimRecord,
}

/** A row with an id was here before, and was lost: a member who brings it back may have edited what another one made. */
const makerOf = (server: Server, calendarId: number, { id, user_id }: Version, userId: number) =>
  id && isMember(server, calendarId, Number(user_id)) ? Number(user_id) : userId

const homeOf = (sent: Version, calendar: Row) =>
  'calendar_uuid' in sent ? { calendar_uuid: calendar.uuid } : {}
