import { writeJson, type JsonMap } from '#app/base/json.ts'
import { debugLog } from '#app/base/log.ts'
import { add, now, type WallTime } from '#app/base/time.ts'
import { notifySkipSync } from '#app/data/record/event-skip-sync-items.ts'
import type { SyncDbInterface } from '#app/data/record/sync-db-interface.ts'
import { and, or } from '#app/store/condition.ts'
import type { Query } from '#app/store/query.ts'
import { valuesOf, type RowValues } from '#app/store/row-values.ts'
import { limits } from '#protocol/names.ts'
import { syncTables, tableOwners, type SyncTable } from '#protocol/synced-tables.ts'
import { ofLoginUser, uploadTable, type Selection, type UploadColumns } from './own-rows.ts'
import { mayLeave, maySend, wireOf } from '../private-rows.ts'
import { isDue } from './next-try.ts'
import { settleRows } from './settle-rows.ts'
import { tellRefused } from './sync-fault.ts'

/** A row on its way to the server. */
export interface SentRow {
  localId: number
  /** The time of the version that is sent. */
  sentAt?: string
  /** Why the server refused it before; the user knows that. */
  refusal?: string
  version: RowValues
  json: JsonMap
}

const dirty = (table: SyncTable) =>
  uploadTable(table)
    .where({ isSync: false, isPermanentSync: false })
    .where(...mayLeave(table))

/** Deletions wait for seconds. */
const longestOfDeletions = { seconds: 10 }

const waiting = (table: SyncTable) =>
  dirty(table).where((row) => or(isDue(row), and(row.isDelete.is(true), isDue(row, longestOfDeletions))))

/** Whether any of these rows waits for its upload. */
export async function hasDue(table: SyncTable, localIds: number[]) {
  return (await waiting(table).where(({ localId }) => localId.isIn(localIds)).count()) > 0
}

/** Whether others still see what the user has changed or deleted. What is counted for an hour isn't for them yet. */
export async function hasUnsent() {
  const soon = add(now(), longestOfDeletions)
  const own = await ofLoginUser()
  const left = syncTables.filter((table) => tableOwners[table] === 'calendar').map(async (table) => {
    const unsent = uploadTable(table).where({ isSync: false, isPermanentSync: false }, ({ syncAt }) => syncAt.below(soon))
    return unsent.where(...maySend[table], ...own(table)).count()
  })
  return (await Promise.all(left)).some(Boolean)
}

/** When the next of those rows may go up that were to wait then: a deletion can be taken back for some seconds. */
export async function nextDueTime(since: WallTime): Promise<WallTime | undefined> {
  const postponed = syncTables.map((table) => dirty(table).where(({ syncAt }) => syncAt.atLeast(since)))
  const times = await Promise.all(postponed.map((rows) => rows.min('syncAt')))
  return times.filter((time) => time !== undefined).sort()[0]
}

/** The oldest rows that wait for their upload. */
export async function dueRows(table: SyncTable, own: Selection): Promise<SentRow[]> {
  const isReady: CanSync = async (row) => ((await postpone(row)) ? undefined : row.canSync())
  return collect(waiting(table).where(...own(table)), isReady)
}

async function postpone(row: SyncDbInterface) {
  const syncAt = await row.waitsUntil()
  if (syncAt) await Object.assign(row, { syncAt }).save({ isSync: false, silent: true, only: ['syncAt'] })
  return syncAt !== undefined
}

/** Rows behind this one that the server refused, for another attempt. */
export async function refusedRows(table: SyncTable, own: Selection, after = 0): Promise<SentRow[]> {
  const refused = uploadTable(table)
    .where({ isSync: true, isError: true, isPermanentSync: false }, ({ localId }) => localId.above(after))
    .where(...maySend[table], ...own(table))
  return collect(refused, async () => true)
}

/** No answer: not now. */
type CanSync = (row: SyncDbInterface) => Promise<boolean | undefined>

/** Looks behind rows that can't go up, so that they never hold up the others. */
async function collect(query: Query<SyncDbInterface, UploadColumns>, canSync: CanSync) {
  const due: SentRow[] = []
  const skipped: SyncDbInterface[] = []
  for (let last = 0, isMore = true; isMore && due.length < limits.uploadRows; ) {
    const rows = await query.where(({ localId }) => localId.above(last)).limit(limits.uploadRows - due.length).find()
    for (const row of rows) {
      const isSendable = await ask(row, canSync)
      if (isSendable) due.push(...(await pack(row)))
      else if (isSendable === false) skipped.push(row)
    }
    last = rows.at(-1)?.localId ?? 0
    isMore = rows.length > 0
  }
  if (skipped.length) notifySkipSync(skipped)
  return due
}

async function ask(row: SyncDbInterface, canSync: CanSync) {
  try {
    return (await canSync(row)) && (row.isDelete || !row.isPrivate)
  } catch (error) {
    debugLog(`Whether row ${row.localId} may go up is unknown`, { error, tag: 'sync' })
    return undefined
  }
}

/** A row that can't be written as JSON is set aside with its error until it is edited. */
async function pack(row: SyncDbInterface): Promise<SentRow[]> {
  const { localId, updatedAt: sentAt, error: refusal } = row
  try {
    const json = { ...wireOf(row), error: '' }
    writeJson(json)
    return [{ localId, sentAt, refusal, version: valuesOf(row.getSchema(), row), json }]
  } catch (error) {
    debugLog(`Row ${localId} can't be sent`, { error, tag: 'sync' })
    const reason = '数据格式错误'
    await settleRows({ table: row.getSchema().name, rows: [{ localId, sentAt, error: reason }] })
    tellRefused(1, reason)
    return []
  }
}
