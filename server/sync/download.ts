import { isSyncTable } from '#protocol/synced-tables.ts'
import { reading, refuseUnless } from '../refusal.ts'
import type { Call } from '../server.ts'
import { toWire } from './rows.ts'
import { latestPosition, readStream } from './streams.ts'

type Positions = Record<string, number | null>

/** A table without news is left out: an answer without rows would move the phone's position. */
export function download(call: Call) {
  const positions = reading(() => Object(JSON.parse(call.params.param ?? '{}')) as Positions)
  refuseUnless(Object.keys(positions).every(isSyncTable), '无法识别的数据')
  const latest = latestPosition(call.server)
  // Who has come further than these data was told so by a later copy of them, or by a clock that was wrong: he begins anew.
  const start = (after: number) => (after > latest ? 0 : after)
  return {
    items: Object.entries(positions).flatMap(([table, after]) => news(call, table, start(Number(after ?? 0)))),
  }
}

function news({ server, userId }: Call, table: string, after: number) {
  const { rows, position, total } = readStream(server, userId, table, after)
  if (!rows.length) return []
  return [
    {
      table,
      last_id: position,
      total_number: total,
      error: null,
      upload_files: null,
      data: rows.map(toWire),
    },
  ]
}
