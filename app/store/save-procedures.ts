import { defineProcedure } from './procedure.ts'
import type { RowWrite } from './row-values.ts'

defineProcedure('saveRows', (transaction, writes: RowWrite[]) => writes.map((write) => transaction.write(write)))

/** What the database takes up on this phone, in bytes. */
export const databaseSize = defineProcedure('databaseSize', (transaction, _: void) => transaction.fileSize)

defineProcedure('removeRows', (transaction, { collection, localIds }: { collection: string; localIds: number[] }) =>
  transaction.remove({ name: collection }, localIds),
)
