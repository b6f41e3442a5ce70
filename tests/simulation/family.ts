/*
 * Logs accounts in through the server's own calls and brings them into one shared calendar. logIn
 * registers the phone, asks for a code, reads it back and trades it for a session; the Member it
 * returns carries the asker with which invite joins. A first logIn must come before has and
 * invite, since both need the calendar it sets.
 */
import { paths } from '#protocol/names.ts'
import { isMember } from '#server/calendars/members.ts'
import type { Asker, Core } from '#server/core.ts'
import { rowWithId } from '#server/sync/rows.ts'

export interface Calendar {
  id: number
  uuid: number
}

/** Somebody of the family, as he is logged in on one phone. */
export interface Member {
  account: string
  userId: number
  /** As the app's threads hand it to each other. */
  session: Record<string, unknown>
  /** The user's own calendar. */
  home: Calendar
  asker: Asker
}

interface Login {
  session_id: string
  app_user_info: { user_id: number }
  default_calendar: { calendar: Calendar }
}

const keys = { publicKey: 'public', privateKey: 'private', serverPublicKey: 'server' }

/** Several accounts, and the calendar that they share: the own one of whoever logs in first. */
export class Family {
  calendar!: Calendar
  /**
   * Asked again in each method, so a Core that was replaced meanwhile is the one used.
   */
  private readonly core: () => Core
  private readonly readCode: (account: string) => string

  constructor(core: () => Core, readCode: (account: string) => string) {
    this.core = core
    this.readCode = readCode
  }

  async logIn(phone: string, account: string): Promise<Member> {
    const core = this.core()
    const device = core.register(phone, 'public')
    await core.call(paths.sendSms, { phone: account }, { device })
    const reply = await core.call(paths.smsLogin, { phone: account, sms_code: this.readCode(account) }, { device })
    const { session_id: sessionId, app_user_info: userInfo, default_calendar } = reply.payload as Login
    // Only the first login sets it: a second account with calendar 9 leaves calendar 5 shared and
    // has 9 as its home.
    this.calendar ??= default_calendar.calendar
    const { user_id: userId } = userInfo
    const installation = { uuid: device.uuid, deviceId: device.id, platform: 'android', appVersion: '1.0.0' }
    const session = { ...keys, ...installation, sessionId, userId, userInfo, boostrupComplated: true }
    return { account, userId, session, home: default_calendar.calendar, asker: { device, sessionId } }
  }

  has = ({ userId }: Member) => isMember(this.core().server, this.calendar.id, userId)

  async invite({ asker }: Member) {
    const core = this.core()
    const { id } = this.calendar
    const { invite_code: code } = rowWithId(core.server, id)!.version
    // The join goes out as the invited member; id 5 with code 42 is sent as 5-42.
    await core.call(paths.calendarJoin, { invite_code: `${id}-${code}` }, asker)
  }
}
