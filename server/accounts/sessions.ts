import { hash } from 'node:crypto'
import type { Device, Server } from '../server.ts'
import { newSecret } from '../world.ts'

/** Only a fingerprint is stored: whoever reads the database can't log in with it. */
const fingerprintOf = (sessionId: string) => hash('sha256', sessionId)

/** A device has one session; a new log-in ends the one before. */
export function openSession({ database: { sql }, world }: Server, device: Device, userId: number) {
  const sessionId = newSecret(world)
  sql.run`INSERT OR REPLACE INTO sessions (device_id, user_id, fingerprint, is_used)
    VALUES (${device.id}, ${userId}, ${fingerprintOf(sessionId)}, 0)`
  sql.run`INSERT OR IGNORE INTO users_of_devices (device_id, user_id) VALUES (${device.id}, ${userId})`
  return sessionId
}

/** Gives the user, or 0 when the session has ended or belongs to another device. */
export function userOfSession({ database: { sql } }: Server, device: Device, sessionId?: string) {
  if (!sessionId) return 0
  const session = sql.get`SELECT user_id FROM sessions
    WHERE device_id = ${device.id} AND fingerprint = ${fingerprintOf(sessionId)}`
  return Number(session?.user_id ?? 0)
}

/** From now on the phone is known to have its session. */
export const noteUse = ({ database: { sql } }: Server, device: Device) =>
  sql.run`UPDATE sessions SET is_used = 1 WHERE device_id = ${device.id} AND NOT is_used`

/** The phone has no session any more; one that it hasn't used may still be on its way there. */
export const endSession = ({ database: { sql } }: Server, device: Device) =>
  sql.run`DELETE FROM sessions WHERE device_id = ${device.id} AND is_used`

/** For requests that name no device. */
export const ownsSession = ({ database: { sql } }: Server, userId: number, sessionId: string) =>
  !!sql.get`SELECT 1 FROM sessions WHERE user_id = ${userId} AND fingerprint = ${fingerprintOf(sessionId)}`

/** Throws out everybody, also whoever is about to log in by a code. */
export function endSessions({ database: { sql }, loginCodes }: Server, userId: number) {
  sql.run`DELETE FROM sessions WHERE user_id = ${userId}`
  sql.run`DELETE FROM sms_codes WHERE 'phone:' || phone = (SELECT account FROM users WHERE id = ${userId})`
  for (const shown of loginCodes.values()) {
    if (shown.userId !== userId) continue
    shown.status = 'cancelled'
    shown.wake()
  }
}
