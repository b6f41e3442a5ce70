import { refuseUnless } from '../refusal.ts'
import type { Call, Server } from '../server.ts'
import { randomBelow } from '../world.ts'

const lifetime = 5 * 60_000

/** This server has no one to send it by: the log shows the code. */
export function sendSmsCode({ server, params, device }: Call) {
  const { world, limits, database } = server
  const phone = params.phone ?? ''
  refuseUnless(/^1\d{10}$/.test(phone), '请输入正确的手机号')
  const [toPhone, byDevice] = [`sms to ${phone}`, `sms by ${device.id}`]
  refuseUnless(
    !limits.reached(toPhone, 10, 60) && !limits.reached(byDevice, 30, 60),
    '验证码发送过于频繁，请稍后再试',
  )
  for (const what of [toPhone, byDevice]) limits.count(what)
  const code = String(randomBelow(world, 10_000)).padStart(4, '0')
  database.sql.run`INSERT OR REPLACE INTO sms_codes (phone, code, expires)
    VALUES (${phone}, ${code}, ${Math.floor(world.now()) + lifetime})`
  world.log(`sms ${phone} ${code}`)
  return { result: true }
}

/** A code serves once. Wrong ones are counted for the phone, however many codes it asks for. */
export function takeSmsCode({ database: { sql }, limits, world }: Server, phone: string, code: string) {
  const tries = `sms tries ${phone}`
  refuseUnless(!limits.reached(tries, 10, 60), '尝试次数过多，请稍后再试')
  const taken = sql.get`DELETE FROM sms_codes
    WHERE phone = ${phone} AND code = ${code} AND expires > ${Math.floor(world.now())} RETURNING phone`
  if (!taken) limits.count(tries)
  refuseUnless(taken, '验证码错误或已过期')
}
