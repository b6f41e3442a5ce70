import { parseJson } from '#app/base/json.ts'
import { mergeRows } from './merge-rows.ts'
import { readRow } from './read-rows.ts'
import { setAsideRows } from './set-aside.ts'

/** A later version of the app may read what an earlier one had to set aside. */
export async function retrySetAside() {
  for (const row of await setAsideRows.where().find()) {
    try {
      const values = await readRow(row.table, parseJson(row.content))
      await mergeRows({ table: row.table, rows: [values], road: 'push' })
      await setAsideRows.remove([row.localId])
    } catch {
      // Still unreadable.
    }
  }
}
