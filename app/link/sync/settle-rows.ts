import type { SyncDbInterface } from '#app/data/record/sync-db-interface.ts'
import { collectionNamed } from '#app/store/collection.ts'
import { defineProcedure } from '#app/store/procedure.ts'
import { createRow, type RowValues } from '#app/store/row-values.ts'
import type { Transaction } from '#app/store/transaction.ts'
import { replace, takeIds, type SyncCollection } from './merge-rows.ts'

/** The server's answer to one row that was sent. */
export interface Answered {
  localId: number
  /** The time of the version that was sent. */
  sentAt?: string
  /** The version that stands at the server. */
  version?: RowValues
  error?: string
}

/** Settles sent rows; one that was edited since stays dirty and takes only the server's ids. */
export const settleRows = defineProcedure('settleRows', (tx, { table, rows }: { table: string; rows: Answered[] }) => {
  const collection = collectionNamed(table) as unknown as SyncCollection
  return rows.flatMap((answered) => {
    const stored = tx.get(collection, answered.localId)
    if (!stored) return []
    const version = answered.version && createRow(collection, answered.version)
    return settle(tx, stored, { ...answered, version })
  })
})

function settle(
  tx: Transaction,
  stored: SyncDbInterface,
  { sentAt, version, error }: Omit<Answered, 'version'> & { version?: SyncDbInterface },
) {
  const isEdited = stored.updatedAt !== sentAt
  if (!version) return isEdited ? [] : tx.put(Object.assign(stored, { isSync: true, isError: true, error }))
  if (isEdited) takeIds(tx, stored, version)
  else if (version.updatedAt !== sentAt) replace(tx, stored, version)
  else {
    const { remoteId, calendarId } = version
    const accepted = { isSync: true, isError: false, error: undefined, syncAt: undefined }
    tx.put(Object.assign(stored, { remoteId, calendarId, ...accepted }))
  }
  return stored.localId
}
