import type { JsonMap } from '#app/base/json.ts'
import type { SyncDbInterface } from '#app/data/record/sync-db-interface.ts'
import type { Collection } from '#app/store/collection.ts'
import { defineProcedure } from '#app/store/procedure.ts'
import type { Transaction } from '#app/store/transaction.ts'
import { DbAppsCalendar, dbAppsCalendars } from './db-apps-calendar.ts'
import { DbCalendarUserIndex, dbCalendarUserIndexs } from './db-calendar-user-index.ts'

/** A place in a calendar as the server sends it, and the calendar. */
export interface ServerCalendar {
  member: JsonMap
  calendar: JsonMap
}

/** Stores them as being in step with the server. An edit that it hasn't seen yet stays. */
export const putServerCalendars = defineProcedure('putServerCalendars', (tx, entries: ServerCalendar[]) => {
  for (const { member, calendar } of entries) {
    putServerRow(tx, dbAppsCalendars, DbAppsCalendar.fromJson(calendar))
    putServerRow(tx, dbCalendarUserIndexs, DbCalendarUserIndex.fromJson(member))
  }
})

function putServerRow<T extends SyncDbInterface>(tx: Transaction, collection: Collection<T, 'remoteId' & keyof T>, row: T) {
  const { remoteId, updatedAt = '' } = row
  const stored = tx.first((collection as unknown as Collection<SyncDbInterface, 'remoteId'>).where({ remoteId }))
  if (stored && !stored.isSync && (stored.updatedAt ?? '') > updatedAt) return
  if (stored) row.copyItem(stored)
  row.isSync = true
  tx.put(row)
}
