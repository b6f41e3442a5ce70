/*
 * Checks against a local store which private entries leave for the cloud, which are held back on
 * the phone, and who sees them. Each test opens the store, logs a user in and stores its entries
 * with `isSync: false`, so that they aren't marked as the user's changes and their modes stay as
 * given. The assertions mostly read the objects made at the start. A change of the login changes
 * what the same query finds.
 */
import { expect, test } from 'vitest'
import { setLoginUserId } from '#app/base/login.ts'
import { DbCalendarEvent } from '#app/data/events/db-calendar-event.ts'
import { DbFileInfo } from '#app/data/file/db-file-info.ts'
import { DbMenstruation, dbMenstruations } from '#app/data/menstruation/db-menstruation.ts'
import { DbAccounts } from './db-accounts.ts'
import { openLocalStore } from '#app/store/local-store.ts'
import { saveAll } from '#app/store/row.ts'
import { countPrivateEntries, holdEntries, releaseEntries } from './private-entries.ts'

const calendarUuid = 7
/**
 * In the first test only `otherAccount` gets a row among the accounts, so its entries are left to
 * it, while the one of `relative` moves with the user's.
 */
const [userId, otherAccount, relative] = [5, 6, 9]

test('all of a calendar goes to the cloud page by page, with its files; what was refused and what other accounts wrote stays', async () => {
  await openLocalStore()
  setLoginUserId(userId)
  // It has no calendar, and its source type is not one that is looked for by itself, so the
  // address in `many[0]` is what leads to it.
  const photo = new DbFileInfo('record', { uniqueNumber: 57, userId, storageMode: 'local', syncAt: '2099-01-01 00:00:00.000000' })
  const picture = new DbFileInfo('countdown', { uniqueNumber: 58, userId, calendarUuid, storageMode: 'local' })
  const film = new DbFileInfo('photo', { uniqueNumber: 59, userId, calendarUuid, storageMode: 'local' })
  film.setAttr('videoThumbnailUniqueNumber', 60)
  const still = new DbFileInfo('videoThumbnail', { uniqueNumber: 60, userId, calendarUuid, storageMode: 'local' })
  const record = (uuid: number, values: Partial<DbMenstruation> = {}) =>
    DbMenstruation.of({ uuid, calendarUuid, userId, formName: 'height', storageMode: 'smart', ...values })
  const many = Array.from({ length: 60 }, (_, index) => record(index + 1))
  many[0]!.dataString = '{"height":{"photo":"http://here/upload/photo/MjAy/5-57.jpg?file_size=9"}}'
  // Without `remoteId` the user wouldn't see this row: it is smart, written by 9, and names no
  // keeper.
  Object.assign(many[1]!, { userId: relative, remoteId: 1 })
  const memo = DbCalendarEvent.of({ uuid: 1, calendarUuid, userId, eventType: ['notes'], storageMode: 'local' })
  await DbAccounts.of({ userId: otherAccount }).save()
  const left = [record(61, { isError: true }), record(62, { userId: otherAccount }), record(63, { isDelete: true }), record(64, { calendarUuid: 8 })]
  await saveAll([photo, picture, film, still, ...many, memo, ...left], { isSync: false })

  // 60 records, the memo, `picture` and `film`. `photo` and `still` go along with others and are
  // not counted.
  expect(await countPrivateEntries(calendarUuid)).toBe(63)
  const pages = []
  for (let count = 1; count; ) pages.push((count = await releaseEntries({ calendarUuid, userId })))
  // The limit of 50 holds for each kind: 50 records, 1 memo and 2 pictures make 53, then 10
  // records are left. The closing 0 is pushed before the loop tests it.
  expect(pages).toEqual([53, 10, 0])
  expect(new Set([photo, picture, film, still, memo, many[59]!].map((row) => row.storageMode))).toEqual(new Set(['cloud']))
  expect(photo.syncAt).toBeUndefined()
  expect(await many[59]!.canSync()).toBe(true)
  // 62 is still smart, too, but it was written by 6 and has neither a keeper nor a server id, so
  // user 5 doesn't see it.
  expect(await privateOnes()).toEqual([61, 63, 64])
  setLoginUserId(otherAccount)
  expect(await privateOnes()).toEqual([62])
})

test('what waits for the network when its calendar becomes private stays here with its photos', async () => {
  await openLocalStore()
  setLoginUserId(userId)
  const photo = (uniqueNumber: number) => new DbFileInfo('record', { uniqueNumber, userId, calendarUuid })
  const files = [photo(57), photo(58)]
  const shows = (...numbers: number[]) => JSON.stringify(numbers.map((number) => `http://here/upload/photo/MjAy/5-${number}.jpg`))
  const record = (uuid: number, values: Partial<DbMenstruation> = {}) =>
    DbMenstruation.of({ uuid, calendarUuid, userId, formName: 'height', ...values })
  const unsent = record(1, { dataString: shows(57, 58) })
  // It shows 58 as well and stays in the cloud, so 58 must stay there although `unsent` becomes
  // local.
  const atServer = record(2, { remoteId: 2, dataString: shows(58) })
  const memo = DbCalendarEvent.of({ uuid: 1, calendarUuid, userId, eventType: ['notes'] })
  const task = DbCalendarEvent.of({ uuid: 2, calendarUuid, userId })
  const others = [record(3, { userId: otherAccount }), record(4, { calendarUuid: 8 })]
  await saveAll([...files, unsent, atServer, memo, task, ...others], { isSync: false })

  await holdEntries({ calendarUuid, userId, storageMode: 'local' })
  const modes = [unsent, memo, files[0]!, atServer, task, files[1]!, ...others].map(({ storageMode }) => storageMode)
  expect(modes).toEqual(['local', 'local', 'local', 'cloud', 'cloud', 'cloud', 'cloud', 'cloud'])
  setLoginUserId(otherAccount)
  expect(await dbMenstruations.where().values('uuid')).not.toContain(1)
})

const privateOnes = () => dbMenstruations.where({ storageMode: 'smart' }).values('uuid')

test('what somebody writes in private, into shared records too, is not there for who logs in after him', async () => {
  await openLocalStore()
  setLoginUserId(userId)
  const ofOther = DbMenstruation.of({ uuid: 1, userId: otherAccount, remoteId: 1, isSync: true })
  const own = DbMenstruation.of({ uuid: 2, userId, remoteId: 2, isSync: true })
  const ofRelative = DbMenstruation.of({ uuid: 3, userId: relative, remoteId: 3, isSync: true })
  await saveAll([ofOther, own, ofRelative], { isSync: false })
  // These saves count as the user's changes, so `keeperId` becomes 5, also in the relative's
  // record, whose `userId` stays 9.
  for (const record of [own, ofRelative]) await Object.assign(record, { storageMode: 'smart', locationName: '西湖' }).save()
  const seen = () => dbMenstruations.where().values('uuid')
  expect(await seen()).toEqual([1, 2, 3])
  setLoginUserId(otherAccount)
  expect(await seen()).toEqual([1])
})
