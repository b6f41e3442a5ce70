import { toInteger } from '#app/base/json.ts'
import { addUserId, getUserId } from '#app/base/login.ts'
import { cacheGet, DbKeyMap } from '#app/store/db-cache.ts'
import type { Transaction } from '#app/store/transaction.ts'

/** How far the logged-in user's changes of one table have arrived on this phone. */
export interface Position {
  userId: number
  key: string
  lastId: number
}

export const positionKeys = 'sync_incremental_last_id_'

const keyOf = (table: string) => addUserId(positionKeys + table)

export const readPosition = (table: string) => cacheGet(keyOf(table), toInteger)

export const positionOf = (table: string, lastId: number): Position => ({ userId: getUserId(), key: keyOf(table), lastId })

/** Only together with the rows that lead up to it: what a stored position has passed is never asked for again. */
export const putPosition = (tx: Transaction, { userId, key, lastId }: Position) =>
  tx.put(DbKeyMap.of({ userId, key, value: String(lastId) }))
