import { isInStep } from '#app/data/record/join-versions.ts'
import type { SyncDbInterface } from '#app/data/record/sync-db-interface.ts'
import { collectionNamed, type Collection } from '#app/store/collection.ts'
import { defineProcedure } from '#app/store/procedure.ts'
import { offerAnew } from './merge-rows.ts'

/** A row of which the server has an earlier version, or none. */
export interface Lost {
  table: string
  id: number
  uuid: number
  isGone: boolean
}

export type Versions = Collection<SyncDbInterface, 'remoteId' | 'uuid' | 'updatedAt' | 'isSync'>

/** They go up with the next run of the sync. */
export const offerRows = defineProcedure('offerLostRows', (tx, lost: Lost[]) => {
  for (const { table, id, uuid, isGone } of lost) {
    // Another row may have got the id meanwhile.
    const rows = tx.find((collectionNamed(table) as unknown as Versions).where({ remoteId: id, uuid })).filter(isInStep)
    for (const row of rows) {
      if (isGone) offerAnew(tx, row)
      else tx.put(Object.assign(row, { isSync: false }))
    }
  }
})
