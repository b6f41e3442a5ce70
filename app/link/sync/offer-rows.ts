import { isInStep } from '#app/data/record/join-versions.ts'
import type { SyncDbInterface } from '#app/data/record/sync-db-interface.ts'
import { collectionNamed, type Collection } from '#app/store/collection.ts'
import { defineProcedure } from '#app/store/procedure.ts'
import { syncTables, tableOwners } from '#protocol/synced-tables.ts'
import { offerAnew } from './merge-rows.ts'

/** A row of which the server has an earlier version, or none. */
export interface Lost {
  table: string
  id: number
  uuid: number
  isGone: boolean
}

interface Offer {
  lost: Lost[]
  /** Who is logged in. */
  userId: number
}

export type Versions = Collection<SyncDbInterface, 'remoteId' | 'uuid' | 'updatedAt' | 'isSync'>

/** What the members of a calendar write there: without an id it waits until its author is logged in. */
const written: string[] = syncTables.filter(
  (table) => tableOwners[table] === 'calendar' && !['DbAppsCalendar', 'DbCalendarUserIndex'].includes(table),
)

const isOthers = (row: SyncDbInterface & { userId?: number }, userId: number) =>
  written.includes(row.getSchema().name) && Boolean(row.userId) && row.userId !== userId

/** They go up with the next run of the sync. */
export const offerRows = defineProcedure('offerLostRows', (tx, { lost, userId }: Offer) => {
  for (const { table, id, uuid, isGone } of lost) {
    // Another row may have got the id meanwhile.
    const rows = tx.find((collectionNamed(table) as unknown as Versions).where({ remoteId: id, uuid })).filter(isInStep)
    for (const row of rows) {
      if (!isGone) tx.put(Object.assign(row, { isSync: false }))
      // Its author brings it back, perhaps before this answer came: without its id no edit of it would go up from here.
      else if (!isOthers(row, userId)) offerAnew(tx, row)
    }
  }
})
