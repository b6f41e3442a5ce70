import { triesOfCode } from '../limits.ts'
import { refuseUnless } from '../refusal.ts'
import type { Call } from '../server.ts'
import { randomBelow } from '../world.ts'
import { isDeviceOf } from './devices.ts'
import { userIdOf } from './users.ts'

const lifetime = 5 * 60_000
/** The answer to a log-in may be lost: for so long the same device may use its code again. */
const timeToRepeat = 60_000

export const phoneAccount = (phone: string) => `phone:${phone}`

/** Whom a log-in counts for: its owner's own device is never locked out by others. */
export function loginDoer({ server, device, address }: Call, phone: string) {
  const isOwn = isDeviceOf(server, device, userIdOf(server, phoneAccount(phone)))
  return isOwn ? { ownDevice: device.id } : { one: phone, address }
}

/** This server has no one to send it by: the log shows the code. It serves the device that asked for it. */
export function sendSmsCode(call: Call) {
  const { world, tries, database } = call.server
  const phone = call.params.phone ?? ''
  refuseUnless(/^1\d{10}$/.test(phone), '请输入正确的手机号')
  tries.count('codesSent', loginDoer(call, phone))
  const code = String(randomBelow(world, 10_000)).padStart(4, '0')
  const now = Math.floor(world.now())
  database.sql.run`DELETE FROM sms_codes WHERE expires < ${now}`
  database.sql.run`INSERT OR REPLACE INTO sms_codes (phone, device_id, code, expires, tries_left)
    VALUES (${phone}, ${call.device.id}, ${code}, ${now + lifetime}, ${triesOfCode.usually})`
  world.log(`sms ${phone} ${code}`)
  return { result: true }
}

/** A code serves once. Not to be called within a transaction: what a wrong try costs must stay. */
export function takeSmsCode(call: Call, phone: string, code: string) {
  const { tries, database, world } = call.server
  const { sql } = database
  const takeBack = tries.count('wrongCodes', loginDoer(call, phone))
  const triesTaken = tries.timesOf('wrongCodes') > triesOfCode.afterWrongCodes ? triesOfCode.usually : 1
  const stored = sql.get`UPDATE sms_codes SET tries_left = tries_left - ${triesTaken}
    WHERE phone = ${phone} AND device_id = ${call.device.id} AND tries_left > 0 AND expires > ${Math.floor(world.now())}
    RETURNING code`
  refuseUnless(stored?.code === code, '验证码错误或已过期')
  sql.run`DELETE FROM sms_codes WHERE phone = ${phone} AND device_id = ${call.device.id}`
  takeBack()
}

/** For the log-in alone the code serves a little longer. */
export function takeLoginCode(call: Call, phone: string, code: string) {
  const { database: { sql }, world } = call.server
  const now = Math.floor(world.now())
  const isRepeated = sql.get`SELECT 1 FROM sms_codes
    WHERE phone = ${phone} AND device_id = ${call.device.id} AND code = ${code} AND is_used AND expires > ${now}`
  if (isRepeated) return
  takeSmsCode(call, phone, code)
  sql.run`INSERT INTO sms_codes (phone, device_id, code, expires, tries_left, is_used)
    VALUES (${phone}, ${call.device.id}, ${code}, ${now + timeToRepeat}, 0, 1)`
}
