import { Diary, newRow } from '../diary.ts'
import { Database } from '#app/store/database.ts'
import { openPool, sqliteReady } from '#app/store/pool.ts'

/** The same rows behind nothing but a statement and a message: what the store is measured against. */
const opening = openPool(sqliteReady(), 'bare').then((pool) => pool.open('records'))

self.onmessage = async ({ data }: MessageEvent<{ fill: number } | { sql: string; values: string[] }>) => {
  const engine = await opening
  if ('sql' in data) return self.postMessage(engine.all(data.sql, data.values))
  const database = new Database(engine)
  for (let first = 0; first < data.fill; first += 1000) {
    const writes = Array.from({ length: 1000 }, (_, index) => newRow(Diary.example(first + index)))
    database.run('saveRows', writes, '')
  }
  self.postMessage([])
}
