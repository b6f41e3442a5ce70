import { addAgreed } from '#app/data/record/agreed.ts'
import { agreeOn, hasSameContent, isNews, isUndone } from '#app/data/record/join-versions.ts'
import type { SyncDbInterface } from '#app/data/record/sync-db-interface.ts'
import { collectionNamed } from '#app/store/collection.ts'
import { defineProcedure } from '#app/store/procedure.ts'
import { createRow, type RowValues } from '#app/store/row-values.ts'
import type { Transaction } from '#app/store/transaction.ts'
import { join, replace, takeIds, type SyncCollection } from './merge-rows.ts'

/** The server's answer to one row that was sent. */
export interface Answered {
  localId: number
  /** The time of the version that was sent. */
  sentAt?: string
  /** The version that stands at the server. */
  version?: RowValues
  error?: string
  /** It was there before this phone's version came, which the server has left aside. */
  isNews?: boolean
}

/** Whether the server gets a version is certain only when it answers: others may have seen it all the same. */
export const noteSent = defineProcedure('noteSent', (tx, { table, versions }: { table: string; versions: RowValues[] }) => {
  const collection = collectionNamed(table) as unknown as SyncCollection
  for (const version of versions) {
    const stored = tx.get(collection, version[0] as number)
    if (stored) tx.put(Object.assign(stored, { agreed: addAgreed(collection, stored.agreed, version) }))
  }
})

/** Settles sent rows. One that was edited since stays dirty. */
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
  { sentAt, version, error, isNews: isOthers }: Omit<Answered, 'version'> & { version?: SyncDbInterface },
) {
  const isEdited = stored.updatedAt !== sentAt
  if (!version) return isEdited ? [] : tx.put(Object.assign(stored, { isSync: true, isError: true, error }))
  // What was refused before and is welcome now goes up again, if it must be joined first.
  if (stored.isError) Object.assign(stored, { isSync: false, isError: false, error: undefined })
  if (isOthers) return isNews(stored, version) ? join(tx, stored, version) : takeIds(tx, stored, version)
  if (isEdited) return goOn(tx, stored, { sentAt, version })
  // What came back to a server that had lost it was made anew there: perhaps with the very same time.
  const isSame = isNews(stored, version) || hasSameContent(stored, version)
  if (version.updatedAt === sentAt && isSame) return accept(tx, stored, version)
  return isNews(stored, version) && !isUndone(stored, version) ? join(tx, stored, version) : replace(tx, stored, version)
}

function accept(tx: Transaction, stored: SyncDbInterface, version: SyncDbInterface) {
  Object.assign(stored, { isSync: true, isError: false, error: undefined, syncAt: undefined })
  return takeIds(tx, stored, version)
}

/** The row may have been made from the very version that the server has now, or have met a later one since. */
function goOn(tx: Transaction, stored: SyncDbInterface, { sentAt, version }: { sentAt?: string; version: SyncDbInterface }) {
  if (!isNews(stored, version)) return takeIds(tx, stored, version)
  if (version.updatedAt !== sentAt) return join(tx, stored, version)
  agreeOn(stored, version)
  return takeIds(tx, stored, version)
}
