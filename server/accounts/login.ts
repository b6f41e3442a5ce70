import { calendarsOf } from '../calendars/of-user.ts'
import { refuseUnless } from '../refusal.ts'
import type { Call } from '../server.ts'
import { commit } from '../sync/feed.ts'
import { hashPassword, isPassword } from './passwords.ts'
import { endSessions, openSession } from './sessions.ts'
import { takeSmsCode } from './sms-codes.ts'
import { findOrMakeUser, userIdOf, userWithId } from './users.ts'

const phoneAccount = (phone: string) => `phone:${phone}`

export const smsLogin = (call: Call) => {
  const { phone = '', sms_code = '' } = call.params
  takeSmsCode(call.server, phone, sms_code)
  return logIn(call, findOrMakeUser(call.server, phoneAccount(phone)))
}

export function wechatLogin(call: Call) {
  refuseUnless(call.server.wechatStub && call.params.code, '微信登录暂不可用')
  return logIn(call, findOrMakeUser(call.server, `wechat:${call.params.code}`))
}

export async function passwordLogin(call: Call) {
  const { server, device } = call
  const { mobile = '', password = '' } = call.params
  const tries = `password of ${mobile}`
  refuseUnless(!server.limits.reached(tries, 10, 60), '尝试次数过多，请稍后再试')
  const { id, stored } = storedPassword(call, mobile)
  const right = await isPassword(password, stored ?? unknownHash)
  if (!right) server.limits.count(tries)
  refuseUnless(id && stored && right, '手机号或密码错误')
  return commit(server, device.id, () => logIn(call, id))
}

/** Takes as long as any other, so that nobody learns which numbers have an account. */
const unknownHash = `${'0'.repeat(32)}:${'0'.repeat(64)}`

function storedPassword({ server }: Call, mobile: string) {
  const user = server.database.sql.get`SELECT id, password FROM users WHERE account = ${phoneAccount(mobile)}`
  return { id: Number(user?.id ?? 0), stored: user?.password as string | undefined }
}

/** Ends every session: the old password may be known to somebody. */
export async function changePassword({ server, device, params }: Call) {
  const { phone = '', passwd = '', sms_code = '' } = params
  const password = await hashPassword(passwd)
  return commit(server, device.id, () => {
    takeSmsCode(server, phone, sms_code)
    const id = userIdOf(server, phoneAccount(phone))
    refuseUnless(id, '手机号还没有注册')
    server.database.sql.run`UPDATE users SET password = ${password} WHERE id = ${id}`
    endSessions(server, id)
    return { result: true }
  })
}

export const logIn = ({ server, device }: Pick<Call, 'server' | 'device'>, userId: number) => ({
  session_id: openSession(server, device, userId),
  app_user_info: userWithId(server, userId),
  ...calendarsOf(server, userId),
})
