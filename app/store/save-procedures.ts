import { defineProcedure } from './procedure.ts'
import type { RowWrite } from './row-values.ts'

defineProcedure('saveRows', (transaction, writes: RowWrite[]) => writes.map((write) => transaction.write(write)))

defineProcedure('removeRows', (transaction, { collection, localIds }: { collection: string; localIds: number[] }) =>
  transaction.remove({ name: collection }, localIds),
)
