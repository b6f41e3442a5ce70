import { dbCalendarUserIndexs } from '#app/data/calendar/db-calendar-user-index.ts'
import { dbMessages } from '#app/data/messages/db-messages.ts'
import { dbAccounts } from '#app/data/record/db-accounts.ts'
import type { SyncDbInterface } from '#app/data/record/sync-db-interface.ts'
import { dbUsers } from '#app/data/user/db-user.ts'
import { setAsideRows } from '#app/link/sync/set-aside.ts'
import { files, folders } from '#app/platform/files.ts'
import { preferences } from '#app/platform/preferences.ts'
import { allCollections, type Collection } from '#app/store/collection.ts'
import { defineProcedure } from '#app/store/procedure.ts'
import { isSyncTable, tableOwners } from '#protocol/synced-tables.ts'

interface Owned extends SyncDbInterface {
  userId: number
  calendarUuid: number
}

/**
 * Takes away all that this phone has of a user: his rows, files and settings, and the calendars in which nobody else
 * here has a place. What others who use this phone have written, or share with him, stays.
 */
export async function forgetUser(userId: number) {
  await forgetRows(userId)
  await Promise.all(files.names().filter((path) => isFileOf(path, userId)).map((path) => files.remove(path)))
  await preferences.removeEnding(`_${userId}`)
}

/** "Photo/7-57.jpg", "Document/7/…" and "Unsent/12_7.wav" belong to user 7; small copies are soon made again. */
const isFileOf = (path: string, userId: number) =>
  path.startsWith(folders.cacheThumbnail) || new RegExp(`/${userId}[-/]|_${userId}\\.`).test(path)

const forgetRows = defineProcedure('forgetRows', (tx, userId: number) => {
  const others = new Set(tx.pick(dbAccounts.where(), 'userId').map((account) => account.userId))
  others.delete(userId)
  const places = tx.pick(dbCalendarUserIndexs.where(), 'userId', 'calendarUuid')
  const kept = new Set(places.filter((place) => others.has(place.userId)).map(({ calendarUuid }) => calendarUuid))
  const relatives = places.filter(({ calendarUuid }) => kept.has(calendarUuid)).map((place) => place.userId)
  const known = new Set([...others, ...relatives])

  /** What the server has of a calendar belongs to all its members. */
  const isLost = (row: Pick<Owned, 'userId' | 'remoteId'>, calendar: number) => {
    const isHis = row.userId === userId
    return kept.has(calendar) ? isHis && !row.remoteId : isHis || (calendar > 0 && !others.has(row.userId))
  }
  const remove = (rows: Pick<Collection, 'name'>, found: { localId: number }[]) =>
    tx.remove(rows, found.map(({ localId }) => localId))

  for (const collection of allCollections().values()) {
    const { name, columns } = collection
    const rows = collection as unknown as Collection<Owned, 'uuid' | 'userId' | 'calendarUuid' | 'remoteId'>
    if (isSyncTable(name) && tableOwners[name] === 'calendar') {
      const home = name === 'DbAppsCalendar' ? 'uuid' : 'calendarUuid'
      remove(rows, tx.pick(rows.where(), 'localId', 'userId', 'remoteId', home).filter((row) => isLost(row, row[home])))
    } else if (columns.some(({ name }) => name === 'userId')) remove(rows, tx.pick(rows.where({ userId }), 'localId'))
  }
  // Nobody knows whose these are.
  if (!others.size) remove(setAsideRows, tx.pick(setAsideRows.where(), 'localId'))
  remove(dbMessages, tx.pick(dbMessages.where({ reviceUserId: userId }), 'localId'))
  remove(dbUsers, tx.pick(dbUsers.where(), 'localId', 'userId').filter((user) => !known.has(user.userId)))
})
