/*
 * Times plain inserts for a batch of rows posted to this worker and posts back the elapsed
 * milliseconds. The SQL for the main table is built once at load from the collection's fields;
 * list values also go to element tables, one statement per list column.
 */
import { dbMenstruations } from '#app/data/menstruation/db-menstruation.ts'
import { Database } from '#app/store/database.ts'
import { openPool, sqliteReady } from '#app/store/pool.ts'
import { createRow, type RowValues } from '#app/store/row-values.ts'
import { elementsTable, quote } from '#app/store/sql.ts'

const { fields, columns } = dbMenstruations
const lists = columns.filter(({ kind }) => kind === 'list').map(({ name }) => name as 'words')
const names = ['localId', ...fields.map(({ name }) => name)].map(quote)
const insertRow = `INSERT INTO ${quote(dbMenstruations.name)} (${names}) VALUES (${names.map(() => '?')})`

/** Measures the statements alone: everything else is ready before the clock starts. */
self.onmessage = async ({ data }: MessageEvent<RowValues[]>) => {
  // Opening the pool, removing duplicates and building the SQL all happen before the timer starts,
  // so none of it counts.
  const engine = (await openPool(sqliteReady(), 'bare')).open('records')
  new Database(engine)
  // The values are bound by position, with localId first. A list holding a, b, a keeps a and b, at
  // places 0 and 1.
  const rows = data.map((values) => {
    const row = createRow(dbMenstruations, values)
    return { values, lists: lists.map((name) => [...new Set(row[name])]) }
  })
  const insertElement = lists.map((name) => `INSERT INTO ${elementsTable(dbMenstruations as never, name)} VALUES (?, ?, ?)`)
  const start = performance.now()
  // Each transaction takes up to 500 rows: 1200 rows make three, of 500, 500 and 200.
  for (let first = 0; first < rows.length; first += 500) {
    engine.transact(() => {
      for (const { values, lists } of rows.slice(first, first + 500)) {
        engine.run(insertRow, values)
        // The index fits both arrays because the lists and their statements are mapped from the
        // same column names.
        lists.forEach((list, index) =>
          list.forEach((element, place) => engine.run(insertElement[index]!, [values[0]!, place, element])),
        )
      }
    })
  }
  self.postMessage(performance.now() - start)
}
