import { finishTask } from '../community/growth/rewards.ts'
import { type Connection, push } from '../socket/connection.ts'
import { type Accepted, acceptRow } from '../sync/accept.ts'
import { commit } from '../sync/feed.ts'
import { toWire } from '../sync/rows.ts'
import type { Version } from '../sync/versions.ts'
import { analyse, earlierAnswer } from './analyse.ts'
import type { Reading } from './analyses.ts'
import { isPrivate } from './mind.ts'
import { isLong, prepareReading } from './record-findings.ts'

/**
 * Keeps a published record as an upload would, then answers it; nothing comes of it when it is cancelled. Where others
 * were faster it tells what they wrote, and reads nothing. Of a private one nothing is kept, and a row from the time when it was
 * shared stays as it is.
 */
export async function answerRecord(connection: Connection, record: Version, calendarId: number, { isAnew = true } = {}) {
  const { server, device } = connection
  // Whoever only asks again has nothing to join with it.
  const isEdited = record.updated_at !== record.known_at
  if (isLong(record)) await prepareReading(connection, record, calendarId)
  const reading = commit(server, device.id, (): Accepted | Reading => {
    if (isPrivate(record.storage_mode)) {
      finishTask(connection, record)
      return { uuid: Number(record.uuid), calendarId, version: record }
    }
    const accepted = acceptRow(connection, 'DbMenstruation', record)
    // What was found in it needn't wait for the answer.
    server.feed.noteUnasked(accepted.id)
    if (!accepted.isNews || !isEdited) server.database.sql.run`INSERT OR IGNORE INTO unanswered VALUES (${accepted.id})`
    return accepted
  })
  if ('isNews' in reading && isEdited) return { uuid: reading.uuid, news: toWire(reading) }
  const message = await analyse(connection, reading, {
    deviceId: device.id,
    tell: (text) => tell(connection, reading.uuid, text),
    earlier: isAnew || !('kind' in reading) ? undefined : earlierAnswer(reading),
  })
  return message && { local_id: record.local_id ?? 0, uuid: reading.uuid, message }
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
