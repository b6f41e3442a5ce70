import { getUserId } from '#app/base/login.ts'
import { dbCalendarUserIndexs } from '#app/data/calendar/db-calendar-user-index.ts'
import type { SyncDbInterface } from '#app/data/record/sync-db-interface.ts'
import { collectionNamed, type Collection } from '#app/store/collection.ts'
import { or, type Condition, type Tests } from '#app/store/condition.ts'
import { tableOwners, type SyncTable } from '#protocol/synced-tables.ts'

export type UploadColumns =
  | 'localId'
  | 'isSync'
  | 'isError'
  | 'isPermanentSync'
  | 'syncAt'
  | 'storageMode'
  | 'isDelete'
  | 'remoteId'

export const uploadTable = (name: string) =>
  collectionNamed(name) as unknown as Collection<SyncDbInterface, UploadColumns>

interface Owned extends SyncDbInterface {
  userId: number
  calendarUuid: number
}
type OwnerTests = Tests<Owned, 'uuid' | 'userId' | 'calendarUuid'>

/** Several users may have used this phone: nobody's rows go up under another one's name. */
export async function ofLoginUser(table: SyncTable): Promise<((row: unknown) => Condition)[]> {
  const userId = getUserId()
  const calendars = await dbCalendarUserIndexs.where({ userId }).values('calendarUuid')
  const known = calendars.filter((uuid) => uuid !== undefined)
  const isOwn = (row: OwnerTests) => {
    if (tableOwners[table] === 'user') return row.userId.is(userId)
    if (table === 'DbAppsCalendar') return or(row.userId.is(userId), row.uuid.isIn(known))
    return or(row.calendarUuid.atMost(0), row.calendarUuid.isIn(known))
  }
  return [isOwn as (row: unknown) => Condition]
}
