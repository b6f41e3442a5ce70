import { toUtf8 } from '#protocol/bytes.ts'
import type { SyncBatch } from '#protocol/names.ts'
import { syncTables } from '#protocol/synced-tables.ts'
import { isLong, prepareReading } from '../assistant/record-findings.ts'
import { readLong } from '../http/read-long.ts'
import { rowsAtOnce } from '../limits.ts'
import { explain, refuseUnless } from '../refusal.ts'
import type { Call } from '../server.ts'
import { longestPiece } from '../turns.ts'
import { acceptRow } from './accept.ts'
import { commit } from './feed.ts'
import { toWire } from './rows.ts'
import type { SentRow } from './sent-rows.ts'
import type { Version } from './versions.ts'

/** Other rows may know their calendar only by its uuid: so calendars and memberships come first. */
const order = [...new Set<string>(['DbAppsCalendar', 'DbCalendarUserIndex', ...syncTables])]

/** Stores the rows piece by piece. Whoever misses the answer sends them again, which does no harm to those that stand. */
export async function upload(call: Call) {
  const { server, userId, device, params } = call
  const { data = '[]' } = params
  server.tries.countTexts(userId, data.length)
  const sent = await readLong(userId, 'readSentRows', toUtf8(data))
  refuseUnless(sent, '无法识别的数据')
  refuseUnless(sent.length <= rowsAtOnce, '一次上传的内容过多')
  const answers: Record<string, Version[]> = {}
  const rows = readEach(sent)
  for (let next = rows.next().value, isFirst = true; next; isFirst = false) {
    if (isLong(next.row)) await prepareReading(call, next.row)
    else if (!isFirst) await server.turns.take(userId)
    refuseUnless(call.isLoggedIn(), '登录已过期，请重新登录')
    commit(server, device.id, () => {
      const end = server.world.steady() + longestPiece
      do {
        const { table } = next!
        ;(answers[table] ??= []).push(answerRow(call, next!))
        next = rows.next().value
      } while (next && !isLong(next.row) && server.world.steady() < end)
    })
  }
  return { items: Object.entries(answers).map(([table, data]) => answer(table, data)) }
}

interface Next extends SentRow {
  row: Version
}

/** Each is read when it is stored. */
function* readEach(sent: SentRow[]): Generator<Next, undefined> {
  for (const next of sent.toSorted((a, b) => order.indexOf(a.table) - order.indexOf(b.table)))
    yield { ...next, row: JSON.parse(next.json) as Version }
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
function answerRow(call: Call, { table, row: sent, error }: Next): Version {
  if (error) return { ...sent, error }
  const { database, world } = call.server
  try {
    const row = database.transaction(() => acceptRow(call, table, sent))
    return { ...toWire(row), local_id: sent.local_id, is_news: row.isNews }
  } catch (error) {
    return { ...sent, error: explain(error, `saving a row of ${table}`, world) }
  }
}
