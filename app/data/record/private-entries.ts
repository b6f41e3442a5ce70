/*
 * Moves entries between private and shared by rewriting their marks; nothing here uploads.
 * Counting and releasing use the same three queries, so a caller can count first and then call
 * `releaseEntries` until it answers 0. Holding goes the other way, for entries the server hasn't
 * got. In both directions files follow their entries: their numbers are read from the addresses in
 * the entries' text, then video thumbnails and live photo videos are added.
 */
import { getUserId } from '#app/base/login.ts'
import { dbCalendarEvents, EventType } from '#app/data/events/db-calendar-event.ts'
import { cloudEntriesWith } from '#app/data/file/cloud-entries.ts'
import { DbFileInfo, dbFileInfos } from '#app/data/file/db-file-info.ts'
import { DbFileInfoSourceType } from '#app/data/file/file-kinds.ts'
import { DbMenstruationAttributes } from '#app/data/menstruation/attributes.ts'
import { dbMenstruations, type DbMenstruation } from '#app/data/menstruation/db-menstruation.ts'
import { not } from '#app/store/condition.ts'
import { defineProcedure } from '#app/store/procedure.ts'
import type { Query } from '#app/store/query.ts'
import type { Transaction } from '#app/store/transaction.ts'
import { valuesOf } from '#app/store/row-values.ts'
import { dbAccounts, type DbAccounts } from './db-accounts.ts'
import { StorageMode } from './storage-mode.ts'
import type { SyncDbInterface } from './sync-db-interface.ts'

/**
 * The limit for each of the three queries in `releaseEntries`, so one call answers at most 150.
 * Files that entries show come on top and aren't counted.
 */
const page = 50

/** Others see countdowns, birthdays and albums in every mode, but not their pictures. */
const withoutEntry = [DbFileInfoSourceType.countdown, DbFileInfoSourceType.birthday, DbFileInfoSourceType.photo]

interface Owner {
  calendarUuid: number
  userId: number
}

/**
 * What is on this phone alone and could go to the cloud, also what was changed in entries of relatives. Other accounts of
 * this phone move their own.
 */
function privateEntries({ calendarUuid, userId }: Owner, accounts: readonly Pick<DbAccounts, 'userId'>[]) {
  // With accounts 5 and 6 on the phone and user 5 this gives [6]; a relative 9 without an account
  // here isn't excluded. Accounts without a `userId` drop out.
  const otherAccounts = accounts.flatMap((account) => account.userId ?? []).filter((id) => id !== userId)
  const isHere = { calendarUuid, isDelete: false, isSync: false }
  const records = dbMenstruations
    .where(isHere, ({ userId: author }) => not(author.isIn(otherAccounts)))
    .where(({ storageMode }) => storageMode.isNot(StorageMode.cloud), ({ isError }) => isError.isNot(true))
  const memos = dbCalendarEvents
    .where(isHere, ({ userId: author }) => not(author.isIn(otherAccounts)), ({ eventType }) => eventType.has(EventType.notes))
    .where(({ storageMode }) => storageMode.isNot(StorageMode.cloud), ({ isError }) => isError.isNot(true))
  // Pictures are taken from this user alone, unlike records and memos, where authors without an
  // account here count, too.
  const pictures = dbFileInfos
    .where({ calendarUuid, userId, isSync: false, isDelete: false }, ({ sourceType }) => sourceType.isIn(withoutEntry))
    .where(({ storageMode }) => storageMode.isNot(StorageMode.cloud))
  return { records, memos, pictures }
}

export async function countPrivateEntries(calendarUuid: number) {
  const { records, memos, pictures } = privateEntries({ calendarUuid, userId: getUserId() }, await dbAccounts.where().pick('userId'))
  return (await records.count()) + (await memos.count()) + (await pictures.count())
}

/** Lets the next entries go to the server, with their files; answers how many. Those that went are no longer found. */
export const releaseEntries = defineProcedure('releaseEntries', (tx, owner: Owner) => {
  const { records, memos, pictures } = privateEntries(owner, tx.pick(dbAccounts.where(), 'userId'))
  const found = [...tx.find(records.limit(page)), ...tx.find(memos.limit(page))]
  // This comes before `release`, whose `put` stores the attribute together with the new mode.
  for (const entry of found) if (isRecord(entry)) entry.setAttr(DbMenstruationAttributes.isSkipGptRequest, true)
  release(tx, found)
  const files = tx.find(pictures.limit(page)) as DbFileInfo[]
  releaseFiles(tx, files)
  return found.length + files.length
})

/** Lets one record go, with its files. */
export const releaseRecord = defineProcedure('releaseRecord', (tx, localId: number) => {
  const record = tx.get(dbMenstruations, localId)
  if (record) release(tx, [record])
})

interface Held extends Owner {
  storageMode: StorageMode
}

/** What the user has written there and nobody else has yet becomes as private as the calendar, with its files. */
export const holdEntries = defineProcedure('holdEntries', (tx, { storageMode, ...owner }: Held) => {
  const marks = { storageMode, keeperId: owner.userId }
  const unsent = { ...owner, isDelete: false, isSync: false, storageMode: StorageMode.cloud }
  const entries = [
    ...tx.find(dbMenstruations.where(unsent, ({ remoteId }) => remoteId.atMost(0))),
    ...tx.find(dbCalendarEvents.where(unsent, ({ remoteId }) => remoteId.atMost(0), ({ eventType }) => eventType.has(EventType.notes))),
  ]
  // The entries get their marks before `isShared` is asked: it counts cloud entries that show a
  // file, and an entry still marked `cloud` would count itself and keep its own photos from being
  // held.
  for (const entry of entries) tx.put(Object.assign(entry, marks))
  const pictures = tx.find(dbFileInfos.where(unsent, ({ sourceType }) => sourceType.isIn(withoutEntry)))
  const shown = unsentFiles(tx, entries.flatMap(numbersIn)).filter((file) => !isShared(tx, file))
  for (const file of withCompanions(tx, [...pictures, ...shown])) tx.put(Object.assign(file, marks))
})

/** Another entry takes it to the server. */
function isShared(tx: Transaction, file: DbFileInfo) {
  const [records, memos] = cloudEntriesWith(file)
  return tx.count(records) + tx.count(memos) > 0
}

const isRecord = (entry: SyncDbInterface): entry is DbMenstruation => entry.getSchema() === dbMenstruations

function release(tx: Transaction, entries: readonly SyncDbInterface[]) {
  // `numbersIn` takes the digits between a digit with a hyphen and a dot, so "5-57.jpg" gives 57.
  // `unsentFiles` then leaves out files that are in step with the server or deleted.
  releaseFiles(tx, unsentFiles(tx, entries.flatMap(numbersIn)))
  // `isSync: false` matters for `releaseRecord`, which takes a record by its id whatever its
  // state; the queries of `releaseEntries` find only unsynced ones.
  for (const entry of entries) tx.put(Object.assign(entry, marksOfShared, { isSync: false }))
}

/**
 * A `syncAt` or `isPermanentSync` left from before would still hold the upload back, and a
 * `keeperId` other than 0 would still name somebody who keeps it private.
 */
const marksOfShared = { storageMode: StorageMode.cloud, keeperId: 0, isPermanentSync: false, syncAt: undefined }

function releaseFiles(tx: Transaction, files: readonly DbFileInfo[]) {
  for (const file of withCompanions(tx, files)) tx.put(Object.assign(file, marksOfShared))
}

function withCompanions(tx: Transaction, files: readonly DbFileInfo[]) {
  // A file without a companion puts 0 in the list. One level is followed: what the companions
  // themselves refer to isn't looked up.
  const companions = files.flatMap((file) => [file.getVideoThumbnailUniqueNumber() ?? 0, file.getLivePhotoVideoUniqueNumber() ?? 0])
  return [...files, ...unsentFiles(tx, companions)]
}

/**
 * There is no filter for user or calendar: a number from an entry's text also finds a file that
 * was stored without a calendar.
 */
const unsentFiles = (tx: Transaction, numbers: readonly number[]): DbFileInfo[] =>
  tx.find(dbFileInfos.where({ isSync: false, isDelete: false }, ({ uniqueNumber }) => uniqueNumber.isIn(numbers)) as Query<DbFileInfo, never>)

/** Entries of all kinds show files by their addresses, "…/88-57.jpg". */
const numbersIn = (entry: SyncDbInterface) =>
  valuesOf(entry.getSchema(), entry).flatMap((value) =>
    typeof value === 'string' ? [...value.matchAll(/\d-(\d+)\./g)].map(([, number]) => Number(number)) : [],
  )
