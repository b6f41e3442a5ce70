import type { SyncBatch } from '#protocol/names.ts'
import { isSyncTable, syncTables } from '#protocol/synced-tables.ts'
import { isLong, prepareReading } from '../assistant/record-findings.ts'
import { rowsAtOnce } from '../limits.ts'
import { explain, reading, refuseUnless } from '../refusal.ts'
import type { Call } from '../server.ts'
import { longestPiece } from '../turns.ts'
import { acceptRow } from './accept.ts'
import { commit } from './feed.ts'
import { toWire } from './rows.ts'
import type { Version } from './versions.ts'

/** Other rows may know their calendar only by its uuid: so calendars and memberships come first. */
const order = [...new Set<string>(['DbAppsCalendar', 'DbCalendarUserIndex', ...syncTables])]

/** Stores the rows piece by piece. Whoever misses the answer sends them again, which does no harm to those that stand. */
export async function upload(call: Call) {
  const { server, userId, device, params } = call
  const { data = '[]' } = params
  server.tries.countTexts(userId, data.length)
  const batches = reading(() => JSON.parse(data) as SyncBatch[])
  refuseUnless(Array.isArray(batches) && batches.every(isBatch), '无法识别的数据')
  refuseUnless(batches.flatMap(({ data }) => data ?? []).length <= rowsAtOnce, '一次上传的内容过多')
  const answers = new Map(batches.map((batch) => [batch, [] as Version[]]))
  const works = batches
    .toSorted((a, b) => order.indexOf(a.table) - order.indexOf(b.table))
    .flatMap((batch) => (batch.data ?? []).map((sent) => {
      const row = Object(sent) as Version
      return { row, save: () => answers.get(batch)!.push(answerRow(call, batch.table, row)) }
    }))
  for (let done = 0; done < works.length; ) {
    const { row } = works[done]!
    if (isLong(row)) await prepareReading(call, row)
    else if (done) await server.turns.take(userId)
    refuseUnless(call.isLoggedIn(), '登录已过期，请重新登录')
    commit(server, device.id, () => {
      const end = server.world.steady() + longestPiece
      do works[done++]!.save()
      while (done < works.length && !isLong(works[done]!.row) && server.world.steady() < end)
    })
  }
  return { items: batches.map((batch) => answer(batch.table, answers.get(batch)!)) }
}

const isBatch = (batch: SyncBatch) => isSyncTable(Object(batch).table) && Array.isArray(batch.data ?? [])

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
