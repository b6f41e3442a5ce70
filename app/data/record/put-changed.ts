import type { Transaction } from '#app/store/transaction.ts'
import { changedRules, type SyncDbInterface } from './sync-db-interface.ts'

/** What `save` does, within a procedure: the change goes to the server. */
export function putChanged(tx: Transaction, record: SyncDbInterface) {
  record.setUuid()
  record.markChanged()
  record.createdAt ??= record.updatedAt
  return tx.put(record, changedRules)
}
