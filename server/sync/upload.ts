import type { SyncBatch } from '#protocol/names.ts'
import { isSyncTable, syncTables } from '#protocol/synced-tables.ts'
import { rowsAtOnce } from '../limits.ts'
import { explain, refuseUnless } from '../refusal.ts'
import type { Call } from '../server.ts'
import { acceptRow } from './accept.ts'
import { toWire } from './rows.ts'
import type { Version } from './versions.ts'

/** Other rows may know their calendar only by its uuid: so calendars and memberships come first. */
const order = [...new Set<string>(['DbAppsCalendar', 'DbCalendarUserIndex', ...syncTables])]

export function upload(call: Call) {
  const { data = '[]' } = call.params
  call.server.tries.countTexts(call.userId, data.length)
  const batches = JSON.parse(data) as SyncBatch[]
  refuseUnless(Array.isArray(batches) && batches.every(({ table }) => isSyncTable(table)), '无法识别的数据')
  refuseUnless(batches.flatMap(({ data }) => data ?? []).length <= rowsAtOnce, '一次上传的内容过多')
  const answers = new Map<SyncBatch, Version[]>()
  for (const batch of batches.toSorted((a, b) => order.indexOf(a.table) - order.indexOf(b.table))) {
    answers.set(
      batch,
      (batch.data ?? []).map((row) => answerRow(call, batch.table, row as Version)),
    )
  }
  return { items: batches.map((batch) => answer(batch.table, answers.get(batch)!)) }
}

/** A position above 0 would be kept by the phone, which would then miss what others wrote before it. */
const answer = (table: string, data: Version[]): SyncBatch => ({
  table,
  last_id: 0,
  error: null,
  total_number: null,
  upload_files: null,
  data,
})

/** A row that is refused, or that breaks something, doesn't hold up the others. */
function answerRow(call: Call, table: string, sent: Version): Version {
  const { database, world } = call.server
  try {
    const row = database.transaction(() => acceptRow(call, table, sent))
    return { ...toWire(row), local_id: sent.local_id, is_news: row.isNews }
  } catch (error) {
    return { ...sent, error: explain(error, `saving a row of ${table}`, world) }
  }
}
