import { toModels } from '#app/base/json.ts'
import { getUserId } from '#app/base/login.ts'
import { add, now } from '#app/base/time.ts'
import { calendars } from '#app/data/calendar/db-apps-calendar.ts'
import { members } from '#app/data/calendar/db-calendar-user-index.ts'
import { DbFileInfo, dbFileInfos } from '#app/data/file/db-file-info.ts'
import { readLocalFile } from '#app/data/file/local-copy.ts'
import { DbMenstruation, type dbMenstruations } from '#app/data/menstruation/db-menstruation.ts'
import { collectionNamed } from '#app/store/collection.ts'
import { and, type Condition } from '#app/store/condition.ts'
import { syncTables, type SyncTable } from '#protocol/synced-tables.ts'
import { UserProvider } from '../http/user-provider.ts'
import { maySend } from '../private-rows.ts'
import { offerRows, type Lost, type Versions } from './offer-rows.ts'

type Version = [table: string, id: number, uuid: number, updatedAt: string]

/** Nobody sets a server back to an older copy of its data than that. */
const oldestCopy = { days: -30 }

const portion = 500

/**
 * A server that has begun anew may have been set back to an earlier copy of its data: what it lacks goes up again, perhaps
 * with another user of this phone, or when this one is back in the calendar.
 */
export async function offerLostRows() {
  // The page loads most classes with the pages that show them.
  await import('#app/data/collections.ts')
  const versions = await versionsOf(DbFileInfo.typeName, [isOwnFile])
  for (const table of syncTables)
    versions.push(...(await versionsOf(table, [...inCalendars(table), ...maySend[table]])))
  for (let first = 0; first < versions.length; first += portion) {
    const lost = await findLost(versions.slice(first, first + portion))
    for (const file of lost.filter(isFile)) await offerFile(file)
    await offerRows({ lost: lost.filter((row) => !isFile(row)), userId: getUserId() })
  }
}

const isFile = ({ table }: Lost) => table === DbFileInfo.typeName

/** There may be very many records: with their calendars named, an index finds the latest. */
function inCalendars(table: SyncTable) {
  const places = members.all.filter(({ userId }) => userId === getUserId()).flatMap(({ calendarUuid }) => calendarUuid ?? [])
  const isThere = ({ calendarUuid }: typeof dbMenstruations.tests) => calendarUuid.isIn(places)
  return table === DbMenstruation.typeName ? [isThere] : []
}

const isOwnFile = ({ userId, isDelete }: typeof dbFileInfos.tests) => and(userId.is(getUserId()), isDelete.is(false))

async function versionsOf(table: string, conditions: unknown[]): Promise<Version[]> {
  const collection = collectionNamed(table) as unknown as Versions
  const rows = await collection
    .where(({ remoteId }) => remoteId.above(0), ({ updatedAt }) => updatedAt.above(add(now(), oldestCopy)))
    .where(...(conditions as ((row: unknown) => Condition)[]))
    .pick('isSync', 'remoteId', 'uuid', 'updatedAt')
  // Asked for, the mark would lead to an index of nearly all rows.
  return rows.filter(({ isSync }) => isSync).map(({ remoteId, uuid, updatedAt }) => [table, remoteId!, uuid, updatedAt!])
}

async function findLost(versions: Version[]): Promise<Lost[]> {
  const reply = await UserProvider.instance.syncLost(versions)
  return reply.shouldBindWithResponse(({ lost }) =>
    toModels(lost, ({ table, id, uuid, is_gone }) => ({ table: String(table), id: Number(id), uuid: Number(uuid), isGone: is_gone === true })),
  )
}

/** Its calendar may get another number, too. What this phone has no longer can't come back. */
async function offerFile({ id, uuid }: Lost) {
  const info = await dbFileInfos.where({ remoteId: id, uuid, userId: getUserId(), isSync: true }).first()
  if (!info || !(await readLocalFile(info))) return
  const calendarUuid = calendars.all.find((calendar) => calendar.remoteId === info.calendarId)?.uuid ?? 0
  const place = calendarUuid ? { calendarUuid, calendarId: 0 } : {}
  await Object.assign(info, place, { remoteId: undefined, isPermanentSync: false, sentBytes: 0 }).save()
}
