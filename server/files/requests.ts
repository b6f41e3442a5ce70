import { isMember } from '../calendars/members.ts'
import { complete } from '../calendars/new-rows.ts'
import { justAfter, fromEpoch } from '../time.ts'
import { refuseUnless } from '../refusal.ts'
import type { Call, Server } from '../server.ts'
import { saveRow } from '../sync/accept.ts'
import { claim } from '../sync/claims.ts'
import { fromStored, toWire } from '../sync/rows.ts'
import type { Version } from '../sync/versions.ts'
import { completeFile, saveFile } from './file-parts.ts'

const fileTable = 'DbFileInfo'

/** The record comes with its file, or after the slices of it. */
export function uploadFileInfo(call: Call) {
  const { server, userId, params, file, device } = call
  const sent = complete(server.world, JSON.parse(params.file_info ?? '{}'))
  const key = { userId: Number(sent.user_id), number: Number(sent.unique_number) }
  refuseUnless(
    key.userId === userId && Number.isSafeInteger(key.number) && key.number > 0,
    '只能上传自己的文件',
  )
  if (params.is_slice_upload === '1') completeFile(server, key, Number(sent.file_size))
  else {
    refuseUnless(file, '缺少文件')
    saveFile(server, key, file)
  }
  return { DbFileInfo: toWire(saveRecord(call, { ...sent, device_id: Number(sent.device_id) || device.id })) }
}

function saveRecord(call: Call, sent: Version) {
  const { place, stored } = claim(call, fileTable, sent)
  const updated_at = nextTime(call.server, place.calendarId, sent)
  const version = { ...sent, updated_at, attr: String(sent.attr ?? '{}') }
  const row = { id: stored?.id ?? 0, kind: fileTable, uuid: Number(sent.uuid), editedAt: updated_at, version }
  return saveRow(call.server, { ...row, calendarId: place.calendarId, ownerId: place.ownerId })
}

/**
 * Phones ask for the records later than the latest they have. So a record is dated when it arrives, after all
 * others of its calendar: one that a phone made last week would be overlooked.
 */
function nextTime({ database: { sql }, world }: Server, calendarId: number, sent: Version) {
  const latest = sql.get`SELECT max(updated_at) AS time FROM rows
    WHERE calendar_id = ${calendarId} AND kind = ${fileTable}`
  const times = [fromEpoch(world.now()), sent.updated_at, latest?.time ? justAfter(String(latest.time)) : '']
  return times.reduce((one, other) => (one > other ? one : other))
}

const pageRows = 500

/** `total` says for each calendar what is left after this page; the phone asks until all are 0. */
export function downloadFileInfos({ server, userId, params }: Call) {
  const asked = JSON.parse(params.last_update_time ?? '{}') as Record<string, string>
  const pages = Object.entries(asked).map(([id, since]) =>
    isMember(server, Number(id), userId)
      ? { id, ...pageOf(server, Number(id), since) }
      : { id, rows: [], left: 0 },
  )
  return {
    DbFileInfo: pages.flatMap(({ rows }) => rows),
    total: { '0': 0, ...Object.fromEntries(pages.map(({ id, left }) => [id, left])) },
  }
}

function pageOf({ database: { sql } }: Server, calendarId: number, since: string) {
  const rows = sql.all`SELECT * FROM rows
    WHERE calendar_id = ${calendarId} AND kind = ${fileTable} AND updated_at > ${since}
    ORDER BY updated_at LIMIT ${pageRows}`
  const all = sql.get`SELECT count(*) AS count FROM rows
    WHERE calendar_id = ${calendarId} AND kind = ${fileTable} AND updated_at > ${since}`
  return { rows: rows.map((row) => toWire(fromStored(row))), left: Number(all!.count) - rows.length }
}
