import { defineCollection } from '#app/store/collection.ts'
import { Row } from '#app/store/row.ts'
import type { Transaction } from '#app/store/transaction.ts'

/** How far one user's changes of one table have arrived on this phone. */
export class SyncPosition extends Row {
  static readonly typeName = 'SyncPosition'
  userId = 0
  table = ''
  lastId = 0
}

const positions = defineCollection({
  type: SyncPosition,
  columns: { userId: 'int', table: 'text', lastId: 'int' },
  unique: [['userId', 'table']],
})

/** The last id of each table; a table of which nothing has arrived yet is missing. */
export async function readPositions(userId: number): Promise<Map<string, number>> {
  const known = await positions.where({ userId }).find()
  return new Map(known.map(({ table, lastId }) => [table, lastId]))
}

export type Position = Pick<SyncPosition, 'userId' | 'table' | 'lastId'>

/** Only together with the rows that lead up to it: what a stored position has passed is never asked for again. */
export const putPosition = (tx: Transaction, position: Position) => tx.put(SyncPosition.of(position))
