import { devicesOfUuid, strangeDevices } from '../limits.ts'
import type { Device, Server } from '../server.ts'

/** Those with a session first: nobody can push them out. */
export const devicesWithUuid = ({ database: { sql } }: Server, uuid: string): Device[] =>
  sql.all`SELECT devices.* FROM devices LEFT JOIN sessions ON device_id = id WHERE uuid = ${uuid}
    ORDER BY user_id IS NULL, id DESC LIMIT ${devicesOfUuid}`.map(fromStored)

function fromStored(stored: Record<string, unknown>) {
  const { id, uuid, public_key, push_id, info } = stored
  return { id, uuid, publicKey: public_key, pushId: push_id, info } as Device
}

/** A device is its key: whoever comes with another one under the same uuid gets nothing of the first. */
export function registerDevice({ database: { sql } }: Server, uuid: string, publicKey: string, info: string): Device {
  const device = sql.get`INSERT INTO devices (uuid, public_key, info) VALUES (${uuid}, ${publicKey}, ${info})
    ON CONFLICT (uuid, public_key) DO UPDATE SET info = excluded.info RETURNING *`
  const { id } = device as { id: number }
  sql.run`DELETE FROM devices WHERE id < ${id - strangeDevices} AND id NOT IN (SELECT device_id FROM users_of_devices)`
  return fromStored(device!)
}

export const isKnownDevice = ({ database: { sql } }: Server, uuid: string, publicKey: string) =>
  !!sql.get`SELECT 1 FROM devices WHERE uuid = ${uuid} AND public_key = ${publicKey}`

/** Whether the user has logged in on it at any time. */
export const isDeviceOf = ({ database: { sql } }: Server, device: Device, userId: number) =>
  !!sql.get`SELECT 1 FROM users_of_devices WHERE device_id = ${device.id} AND user_id = ${userId}`

/** Those who have logged in on it and closed their accounts since. */
export const closedUsersOf = ({ database: { sql } }: Server, device: Device) =>
  sql.all`SELECT id FROM users JOIN users_of_devices ON user_id = id
    WHERE device_id = ${device.id} AND record ->> 'is_delete'`.map(({ id }) => Number(id))

/** False when the device has sent the very same signature before. */
export function noteSignature({ database }: Server, device: Device, signature: Uint8Array) {
  const start = new DataView(signature.buffer, signature.byteOffset).getBigInt64(0)
  const { changes } = database.lightly(
    () => database.sql.run`INSERT OR IGNORE INTO signatures (device_id, start) VALUES (${device.id}, ${start})`,
  )
  return changes === 1
}

export const setPushId = ({ database: { sql } }: Server, device: Device, pushId: string) =>
  sql.run`UPDATE devices SET push_id = ${pushId} WHERE id = ${device.id}`
