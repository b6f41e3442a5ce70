import { paths } from '#protocol/names.ts'
import type { Core } from '#server/core.ts'

export interface Calendar {
  id: number
  uuid: number
}

/** A phone that is logged in. */
export interface Member {
  name: string
  session: Record<string, unknown>
}

interface Login {
  session_id: string
  app_user_info: { user_id: number }
  default_calendar: { calendar: Calendar & { invite_code: string } }
}

/** Logs three phones in, of which the last belongs to the first one's user now and then, and lets all share a calendar. */
export async function gather(core: Core, readCode: (phone: string) => string, accounts: string[]) {
  const logins = []
  for (const [index, phone] of accounts.entries()) logins.push(await logIn(core, `phone-${index + 1}`, phone, readCode))
  const { calendar } = logins[0]!.login.default_calendar
  for (const { login, device } of logins) {
    const asker = { device, sessionId: login.session_id }
    await core.call(paths.calendarJoin, { invite_code: `${calendar.id}-${calendar.invite_code}` }, asker)
  }
  return { calendar, members: logins.map(memberOf) }
}

async function logIn(core: Core, name: string, phone: string, readCode: (phone: string) => string) {
  const device = core.register(name, 'public')
  await core.call(paths.sendSms, { phone }, { device })
  const { payload } = await core.call(paths.smsLogin, { phone, sms_code: readCode(phone) }, { device })
  return { device, login: payload as Login }
}

function memberOf({ device, login }: Awaited<ReturnType<typeof logIn>>): Member {
  const { session_id: sessionId, app_user_info: userInfo } = login
  const keys = { publicKey: 'public', privateKey: 'private', serverPublicKey: 'server' }
  const phone = { uuid: device.uuid, deviceId: device.id, platform: 'android', appVersion: '1.0.0' }
  return {
    name: device.uuid,
    session: { ...keys, ...phone, sessionId, userId: userInfo.user_id, userInfo, boostrupComplated: true },
  }
}
