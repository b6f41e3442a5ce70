import type { JsonMap } from '#app/base/json.ts'
import { isInStep, isNews, joinVersions } from '#app/data/record/join-versions.ts'
import type { SyncDbInterface } from '#app/data/record/sync-db-interface.ts'
import type { Collection } from '#app/store/collection.ts'
import { defineProcedure } from '#app/store/procedure.ts'
import type { Transaction } from '#app/store/transaction.ts'
import { DbAppsCalendar } from './db-apps-calendar.ts'
import { DbCalendarUserIndex } from './db-calendar-user-index.ts'

/** A place in a calendar as the server sends it, and the calendar. */
export interface ServerCalendar {
  member: JsonMap
  calendar: JsonMap
}

/** Stores them as being in step with the server. Edits that it hasn't seen yet stay. */
export const putServerCalendars = defineProcedure('putServerCalendars', (tx, entries: ServerCalendar[]) => {
  for (const { member, calendar } of entries) {
    putServerRow(tx, DbAppsCalendar.fromJson(calendar))
    putServerRow(tx, DbCalendarUserIndex.fromJson(member))
  }
})

function putServerRow(tx: Transaction, row: SyncDbInterface) {
  const collection = row.getSchema() as unknown as Collection<SyncDbInterface, 'uuid'>
  const stored = tx.first(collection.where({ uuid: row.uuid }))
  const isUnsent = stored && !isInStep(stored)
  if (isUnsent && !isNews(stored, row)) return
  if (isUnsent && joinVersions(stored, row) === stored) return void tx.put(stored)
  if (stored) row.copyItem(stored)
  row.isSync = true
  tx.put(row)
}
