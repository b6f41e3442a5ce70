import { type Connection, push } from '../socket/connection.ts'
import { acceptRow } from '../sync/accept.ts'
import { commit } from '../sync/feed.ts'
import type { Version } from '../sync/versions.ts'
import { analyse } from './analyses.ts'

/** Keeps a published record as an upload would, then answers it; nothing comes of it when it is cancelled. */
export async function readRecord(connection: Connection, record: Version) {
  const { server, device } = connection
  const row = commit(server, device.id, () => acceptRow(connection, 'DbMenstruation', record))
  const message = await analyse(server, row, device.id, (text) => tell(connection, row.uuid, text))
  return message && { local_id: record.local_id ?? 0, uuid: row.uuid, message }
}

const tell = (connection: Connection, uuid: number, text: string) =>
  push(connection, 'EventReceiveProgress', {
    calendar_uuid: uuid,
    progress: 0,
    text,
    is_error: false,
    error: '',
    is_completed: false,
  })
