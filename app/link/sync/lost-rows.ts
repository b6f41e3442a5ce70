import { toModels } from '#app/base/json.ts'
import { getUserId } from '#app/base/login.ts'
import { add, now } from '#app/base/time.ts'
import { calendars } from '#app/data/calendar/db-apps-calendar.ts'
import { members } from '#app/data/calendar/db-calendar-user-index.ts'
import { DbFileInfo, dbFileInfos } from '#app/data/file/db-file-info.ts'
import { readLocalFile } from '#app/data/file/local-copy.ts'
import { DbMenstruation, type dbMenstruations } from '#app/data/menstruation/db-menstruation.ts'
import { isInStep } from '#app/data/record/join-versions.ts'
import type { SyncDbInterface } from '#app/data/record/sync-db-interface.ts'
import { collectionNamed, type Collection } from '#app/store/collection.ts'
import { and, type Condition } from '#app/store/condition.ts'
import { defineProcedure } from '#app/store/procedure.ts'
import { syncTables, type SyncTable } from '#protocol/synced-tables.ts'
import { UserProvider } from '../http/user-provider.ts'
import { maySend } from '../private-rows.ts'
import { offerAnew } from './merge-rows.ts'
import { ofLoginUser } from './own-rows.ts'

/** A row of which the server has an earlier version, or none. */
interface Lost {
  table: string
  id: number
  uuid: number
  isGone: boolean
}

type Version = [table: string, id: number, uuid: number, updatedAt: string]

type Versions = Collection<SyncDbInterface, 'remoteId' | 'uuid' | 'updatedAt' | 'isSync'>

/** Nobody sets a server back to an older copy of its data than that. */
const oldestCopy = { days: -30 }

const portion = 500

/** A server that has begun anew may have been set back to an earlier copy of its data: what it lacks goes up again. */
export async function offerLostRows() {
  // The page loads most classes with the pages that show them.
  await import('#app/data/collections.ts')
  const versions = await versionsOf(DbFileInfo.typeName, [isOwnFile])
  for (const table of syncTables)
    versions.push(...(await versionsOf(table, [...inCalendars(table), ...maySend[table], ...(await ofLoginUser(table))])))
  for (let first = 0; first < versions.length; first += portion) {
    const lost = await findLost(versions.slice(first, first + portion))
    for (const file of lost.filter(isFile)) await offerFile(file)
    await offerRows(lost.filter((row) => !isFile(row)))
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

const offerRows = defineProcedure('offerLostRows', (tx, lost: Lost[]) => {
  for (const { table, id, uuid, isGone } of lost) {
    // Another row may have got the id meanwhile.
    const rows = tx.find((collectionNamed(table) as unknown as Versions).where({ remoteId: id, uuid })).filter(isInStep)
    for (const row of rows) {
      if (isGone) offerAnew(tx, row)
      else tx.put(Object.assign(row, { isSync: false }))
    }
  }
})

/** Its calendar may get another number, too. What this phone has no longer can't come back. */
async function offerFile({ id, uuid }: Lost) {
  const info = await dbFileInfos.where({ remoteId: id, uuid, userId: getUserId(), isSync: true }).first()
  if (!info || !(await readLocalFile(info))) return
  const calendarUuid = calendars.all.find((calendar) => calendar.remoteId === info.calendarId)?.uuid ?? 0
  const place = calendarUuid ? { calendarUuid, calendarId: 0 } : {}
  await Object.assign(info, place, { remoteId: undefined, isPermanentSync: false, sentBytes: 0 }).save()
}
