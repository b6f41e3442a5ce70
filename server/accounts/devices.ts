import type { Device, Server } from '../server.ts'

export function deviceWithUuid({ database: { sql } }: Server, uuid: string): Device | undefined {
  const device = sql.get`SELECT * FROM devices WHERE uuid = ${uuid}`
  if (!device) return undefined
  const { id, public_key, push_id, info } = device as Record<string, unknown>
  return { id, uuid, publicKey: public_key, pushId: push_id, info } as Device
}

/** A device that comes with another key may be another phone: its session ends. */
export function registerDevice(server: Server, uuid: string, publicKey: string, info: string): Device {
  const { sql } = server.database
  const known = deviceWithUuid(server, uuid)
  if (known && known.publicKey !== publicKey) sql.run`DELETE FROM sessions WHERE device_id = ${known.id}`
  sql.run`INSERT INTO devices (uuid, public_key, info) VALUES (${uuid}, ${publicKey}, ${info})
    ON CONFLICT (uuid) DO UPDATE SET public_key = excluded.public_key, info = excluded.info`
  return deviceWithUuid(server, uuid)!
}

export const setPushId = ({ database: { sql } }: Server, device: Device, pushId: string) =>
  sql.run`UPDATE devices SET push_id = ${pushId} WHERE id = ${device.id}`
