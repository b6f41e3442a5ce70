/*
 * Checks an SMS code, a WeChat code or a password and answers with a new session; a password can
 * also be reset by SMS code. Each log-in here ends in logIn, which opens the session and gathers
 * the user and his calendars; showLoginCode uses it too. The SMS and password ways finish their
 * checks first and hand commit only synchronous work.
 */
import { calendarsOf } from '../calendars/of-user.ts'
import { refuseUnless } from '../refusal.ts'
import type { Call } from '../server.ts'
import { commit } from '../sync/feed.ts'
import { hashPassword, isPassword } from './passwords.ts'
import { endSessions, openSession } from './sessions.ts'
import { loginDoer, phoneAccount, takeLoginCode, takeSmsCode } from './sms-codes.ts'
import { findOrMakeUser, userIdOf, userWithId } from './users.ts'

export function smsLogin(call: Call) {
  const { server, device, params } = call
  const { phone = '', sms_code = '' } = params
  takeLoginCode(call, phone, sms_code)
  return commit(server, device.id, () => logIn(call, findOrMakeUser(server, phoneAccount(phone))))
}

export function wechatLogin(call: Call) {
  refuseUnless(call.server.wechatStub && call.params.code, '微信登录暂不可用')
  return logIn(call, findOrMakeUser(call.server, `wechat:${call.params.code}`))
}

export async function passwordLogin(call: Call) {
  const { server, device } = call
  const { mobile = '', password = '' } = call.params
  // Counted before the slow hash, so that tries sent side by side are all counted; only a right
  // password takes its own back.
  const takeBack = server.tries.count('wrongPasswords', loginDoer(call, mobile))
  const { id, stored } = storedPassword(call, mobile)
  const isRight = await isPassword(password, stored ?? unknownHash)
  // It may have been changed meanwhile.
  const isCurrent = storedPassword(call, mobile).stored === stored
  // A reset during the hash stores a new salt, and a closed account no longer has the number, so
  // either makes isCurrent false. An account made by SMS has no password yet: stored is null and
  // is refused whatever was sent.
  refuseUnless(id && stored && isRight && isCurrent, '手机号或密码错误')
  takeBack()
  return commit(server, device.id, () => logIn(call, id))
}

/** Takes as long as any other, so that nobody learns which numbers have an account. */
const unknownHash = `${'0'.repeat(32)}:${'0'.repeat(64)}`

function storedPassword({ server }: Call, mobile: string) {
  const user = server.database.sql.get`SELECT id, password FROM users WHERE account = ${phoneAccount(mobile)}`
  return { id: Number(user?.id ?? 0), stored: user?.password as string | undefined }
}

/** Ends every session: the old password may be known to somebody. */
export async function changePassword(call: Call) {
  const { server, device, params } = call
  const { phone = '', passwd = '', sms_code = '' } = params
  takeSmsCode(call, phone, sms_code)
  const password = await hashPassword(passwd)
  return commit(server, device.id, () => {
    // Unlike smsLogin this makes no account: an unknown number gives 0 and is refused.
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
