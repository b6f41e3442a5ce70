import { limits } from '#protocol/names.ts'
import { isMember } from '../calendars/members.ts'
import { complete } from '../calendars/new-rows.ts'
import { refuseUnless } from '../refusal.ts'
import type { Call, Server } from '../server.ts'
import { acceptRow } from '../sync/accept.ts'
import { fromStored, toWire } from '../sync/rows.ts'
import { fileTable } from '../sync/streams.ts'
import type { Version } from '../sync/versions.ts'
import { completeFile, dropArriving, fileLength, saveFile } from './file-parts.ts'

/** The record comes with its file, or after the slices of it. A file that was edited since stays as it is. */
export function uploadFileInfo(call: Call) {
  const { server, userId, params, file, device } = call
  const sent = withMonth(complete(server.world, JSON.parse(params.file_info ?? '{}')))
  const key = { userId: Number(sent.user_id), number: Number(sent.unique_number) }
  refuseUnless(key.userId === userId && Number.isSafeInteger(key.number) && key.number > 0, notYours)
  const attr = String(sent.attr ?? '{}')
  const row = acceptRow(call, fileTable, { ...sent, attr, device_id: Number(sent.device_id) || device.id })
  refuseUnless(row.version.user_id === userId, notYours)
  if (row.editedAt !== sent.updated_at && fileLength(server, key) !== undefined) dropArriving(server, key)
  else if (params.is_slice_upload === '1') completeFile(server, key, Number(sent.file_size))
  else {
    refuseUnless(file && file.length <= limits.slice, '缺少文件')
    saveFile(server, key, file)
  }
  return { DbFileInfo: toWire(row) }
}

const notYours = '只能上传自己的文件'

/** An album's files are found by the month in which they were taken, such as 2024年3月. */
function withMonth(file: Version): Version {
  const [, year, month] = /^(\d{4})-(\d\d)-/.exec(String(file.create_date_time)) ?? []
  if (file.source_type !== 'photo' || !month) return file
  const keywords = Array.isArray(file.keywords) ? file.keywords : []
  return { ...file, keywords: [...new Set([...keywords, `${year}年${Number(month)}月`])] }
}

const pageRows = 500

/** `total` says for each calendar what is left after this page of them all; the phone asks until all are 0. */
export function downloadFileInfos({ server, userId, params }: Call) {
  const asked = JSON.parse(params.last_update_time ?? '{}') as Record<string, string>
  let room = pageRows
  const pages = Object.entries(asked).map(([id, since]) => {
    // Each calendar once, though it may be named many times, such as "1", "01" and " 1".
    const isAsked = String(Number(id)) === id && isMember(server, Number(id), userId)
    const page = isAsked ? pageOf(server, Number(id), since, room) : { rows: [], left: 0 }
    room -= page.rows.length
    return { id, ...page }
  })
  return {
    DbFileInfo: pages.flatMap(({ rows }) => rows),
    total: { '0': 0, ...Object.fromEntries(pages.map(({ id, left }) => [id, left])) },
  }
}

function pageOf({ database: { sql } }: Server, calendarId: number, since: string, most: number) {
  const rows = sql.all`SELECT * FROM rows
    WHERE calendar_id = ${calendarId} AND kind = ${fileTable} AND updated_at > ${since}
    ORDER BY updated_at LIMIT ${most}`
  const all = sql.get`SELECT count(*) AS count FROM rows
    WHERE calendar_id = ${calendarId} AND kind = ${fileTable} AND updated_at > ${since}`
  return { rows: rows.map((row) => toWire(fromStored(row))), left: Number(all!.count) - rows.length }
}
