import { isJsonMap } from '#app/base/json.ts'
import { getUserId } from '#app/base/login.ts'
import { DbAppsCalendar } from '#app/data/calendar/db-apps-calendar.ts'
import { putServerCalendars } from '#app/data/calendar/server-calendars.ts'
import { UserProvider } from '#app/link/http/user-provider.ts'
import { sendToUploadIsolateMessage, UploadIsolateMessage } from '#app/link/sync/upload-isolate-message.ts'
import { getnUserIndex } from './user-calendars.ts'

/** Leads to a calendar that somebody shares: by its server id, and the code that lets others in. */
export interface Invitation {
  calendarId: number
  code: string
}

/** What an invitation's QR code says. */
export const invitationText = ({ calendarId, code }: Invitation) => `${calendarId}-${code}`

/** As people read it aloud and type it: 3-3043 1234. */
export const inGroups = (invitation: string) => invitation.replace(/-(\d{4})(\d{4})$/, '-$1 $2')

/** Only what it says exactly: other codes are made of numbers, too. */
export const readInvitation = (text: string) => toInvitation(/^(\d+)-(\d+)$/.exec(text))

/**
 * Takes the two numbers out of what was typed, pasted or written down while somebody read it aloud. A code has four or
 * eight digits; beside one that was written with a dash other numbers may stand: "09:30 邀请码：３263 — 3043 1234".
 */
export function findInvitation(typed: string) {
  const text = typed.normalize('NFKC')
  const withDash = /(\d+) *\p{Pd}+ *(\d{4})[ \p{Pd}]*(\d{4})?(?!\d)/u
  const alone = /^\D*(\d+)\D+(\d{4})\D*(\d{4})?\D*$/
  return toInvitation(withDash.exec(text) ?? alone.exec(text))
}

function toInvitation(found: RegExpExecArray | null): Invitation | undefined {
  const [id, ...code] = (found ?? []).slice(1)
  const calendarId = Number(id)
  return id && Number.isSafeInteger(calendarId) ? { calendarId, code: code.join('') } : undefined
}

/** The calendar as the server has it, not stored here yet. A wrong code fails with the server's words. */
export async function findInvited(invitation: Invitation) {
  const reply = await UserProvider.instance.getCalendarById(invitation.calendarId, invitation.code)
  return reply.shouldBindWithResponse(({ calendar }) => (isJsonMap(calendar) ? DbAppsCalendar.fromJson(calendar) : undefined))
}

export const isOwn = (calendar: DbAppsCalendar) => calendar.userId === getUserId()

/** Gives the user a place in the calendar, or finds the one he has. What was written in it follows by itself. */
export async function joinCalendar(calendar: DbAppsCalendar) {
  const isNew = !getnUserIndex(calendar)
  if (isNew) await join(calendar)
  return { member: getnUserIndex(calendar)!, isNew }
}

async function join(calendar: DbAppsCalendar) {
  const text = invitationText({ calendarId: calendar.remoteId!, code: calendar.inviteCode! })
  const reply = await UserProvider.instance.joinCalendar(text)
  const member = await reply.shouldBindWithResponse((payload) => payload)
  await putServerCalendars([{ member, calendar: calendar.toJson() }])
  sendToUploadIsolateMessage(new UploadIsolateMessage('downloadCalendarAllDatabase', calendar.remoteId))
}
