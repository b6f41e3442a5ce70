import type { JsonMap } from '#app/base/json.ts'
import { StorageMode } from '#app/data/record/storage-mode.ts'
import { syncedColumns, type SyncDbInterface } from '#app/data/record/sync-db-interface.ts'
import { and, or, type Condition, type Tests } from '#app/store/condition.ts'
import type { UploadColumns } from './own-rows.ts'

type Tested = Tests<SyncDbInterface, UploadColumns>

/** Only records are kept private; in other tables the mode is a mere default. */
const privateTable = 'DbMenstruation'

/** Records of the mode `local` never leave the phone. */
export const isPrivate = (table: string, { storageMode }: Pick<SyncDbInterface, 'storageMode'>) =>
  table === privateTable && storageMode === StorageMode.local

/** The condition for rows that may be sent: of private ones only deletions that the server must know of. */
export function maySend(table: string): ((row: Tested) => Condition)[] {
  if (table !== privateTable) return []
  return [
    ({ storageMode, isDelete, remoteId }) =>
      or(storageMode.isNot(StorageMode.local), and(isDelete.is(true), remoteId.above(0))),
  ]
}

/** The row's JSON; of a private one nothing but which it is. */
export function wireOf(row: SyncDbInterface): JsonMap {
  if (!isPrivate(row.getSchema().name, row)) return row.toJson()
  const bare = new (row.getSchema().type as unknown as new () => SyncDbInterface)()
  const kept = [...Object.keys(syncedColumns), 'localId', 'calendarUuid', 'userId'] as (keyof SyncDbInterface)[]
  return Object.assign(bare, Object.fromEntries(kept.map((name) => [name, row[name]]))).toJson()
}
