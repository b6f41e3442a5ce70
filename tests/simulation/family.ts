import { paths } from '#protocol/names.ts'
import type { Core } from '#server/core.ts'
import type { Device } from '#server/server.ts'

export interface Calendar {
  id: number
  uuid: number
}

/** A phone that is logged in. */
export interface Member {
  name: string
  /** As the app's threads hand it to each other. */
  session: Record<string, unknown>
  /** The user's own calendar. */
  home: Calendar
  /** Lets its user into the family's calendar. */
  join(core: Core): Promise<unknown>
}

interface Login {
  session_id: string
  app_user_info: { user_id: number }
  default_calendar: { calendar: Calendar & { invite_code: string } }
}

/** Logs a phone in for each account. All may join the first one's calendar. */
export async function gather(core: Core, readCode: (phone: string) => string, accounts: string[]) {
  const logins = []
  for (const [index, phone] of accounts.entries()) logins.push(await logIn(core, `phone-${index + 1}`, phone, readCode))
  const { calendar } = logins[0]!.login.default_calendar
  const parameters = { invite_code: `${calendar.id}-${calendar.invite_code}` }
  const members = logins.map(({ login, device }): Member => {
    const asker = { device, sessionId: login.session_id }
    return { ...memberOf(device, login), join: (core) => core.call(paths.calendarJoin, parameters, asker) }
  })
  return { calendar, members }
}

async function logIn(core: Core, name: string, phone: string, readCode: (phone: string) => string) {
  const device = core.register(name, 'public')
  await core.call(paths.sendSms, { phone }, { device })
  const { payload } = await core.call(paths.smsLogin, { phone, sms_code: readCode(phone) }, { device })
  return { device, login: payload as Login }
}

function memberOf(device: Device, login: Login) {
  const { session_id: sessionId, app_user_info: userInfo } = login
  const keys = { publicKey: 'public', privateKey: 'private', serverPublicKey: 'server' }
  const phone = { uuid: device.uuid, deviceId: device.id, platform: 'android', appVersion: '1.0.0' }
  return {
    name: device.uuid,
    home: login.default_calendar.calendar,
    session: { ...keys, ...phone, sessionId, userId: userInfo.user_id, userInfo, boostrupComplated: true },
  }
}
