import { getUserId } from '#app/base/login.ts'
import { dbAppsCalendars } from '#app/data/calendar/db-apps-calendar.ts'
import { dbCalendarUserIndexs } from '#app/data/calendar/db-calendar-user-index.ts'
import type { SyncDbInterface } from '#app/data/record/sync-db-interface.ts'
import { collectionNamed, type Collection } from '#app/store/collection.ts'
import { and, or, type Condition, type Tests } from '#app/store/condition.ts'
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
type OwnerTests = Tests<Owned, 'uuid' | 'remoteId' | 'userId' | 'calendarUuid'>

/** The conditions for rows of a table. */
export type Selection = (table: SyncTable) => ((row: unknown) => Condition)[]

/**
 * Several users may have used this phone, and nobody's new rows go up under another one's name: they wait until their
 * author is back. What lies in a new calendar waits until the server knows that, and what was written in one that the
 * user has left until he is invited again.
 */
export async function ofLoginUser(): Promise<Selection> {
  const userId = getUserId()
  const places = await dbCalendarUserIndexs.where({ userId }).pick('calendarUuid', 'isDelete')
  const fresh = await dbAppsCalendars.where(({ remoteId }) => remoteId.atMost(0)).values('uuid')
  const uuidsOf = (some: typeof places) => some.flatMap(({ calendarUuid }) => calendarUuid ?? [])
  const mine = uuidsOf(places.filter(({ isDelete }) => !isDelete))
  const known = mine.filter((uuid) => !fresh.includes(uuid))
  const isOwn = (table: SyncTable) => (row: OwnerTests) => {
    if (tableOwners[table] === 'user') return row.userId.is(userId)
    if (table === 'DbAppsCalendar') return or(row.userId.is(userId), row.uuid.isIn(mine))
    const isAuthor = or(row.remoteId.above(0), row.userId.atMost(0), row.userId.is(userId))
    // A calendar and its maker's place in it belong together.
    const calendars = table === 'DbCalendarUserIndex' ? uuidsOf(places) : known
    return and(isAuthor, or(row.calendarUuid.atMost(0), row.calendarUuid.isIn(calendars)))
  }
  return (table) => [isOwn(table) as (row: unknown) => Condition]
}
