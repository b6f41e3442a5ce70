import { diaries, Diary } from '../diary.ts'
import { Database } from '#app/store/database.ts'
import { openWasmEngine, sqliteReady } from '#app/store/wasm-engine.ts'
import { valuesOf, writeOf } from '#app/store/row-values.ts'

/** The same rows behind nothing but a statement and a message: what the store is measured against. */
const opening = openWasmEngine(sqliteReady(), 'bare', 'records')

self.onmessage = async ({ data }: MessageEvent<{ fill: number } | { sql: string; values: string[] }>) => {
  const engine = await opening
  if ('sql' in data) return self.postMessage(engine.all(data.sql, data.values))
  const database = new Database(engine)
  for (let first = 0; first < data.fill; first += 1000) {
    const writes = Array.from({ length: 1000 }, (_, index) => {
      const row = Diary.example(first + index)
      return writeOf(diaries as never, row, valuesOf(diaries as never, row), {})
    })
    database.run('saveRows', writes, '')
  }
  self.postMessage([])
}
