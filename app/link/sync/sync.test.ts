/*
 * Drives the download, push, upload and engine paths of the sync against a local store, with the
 * server's calls replaced by spies. The helpers build both sides: record makes a row of this
 * phone, fromServer the JSON of a server's row, and acceptUploads and offerPages answer uploads
 * and downloads. Typically a test brings a row into a known state, lets another version arrive and
 * looks at the stored row or at what was sent. Before each test user 5 is logged in and has a
 * place in calendar 77.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { setClock } from '#app/base/clock.ts'
import { parseJson, type JsonMap } from '#app/base/json.ts'
import { ManualClock } from '#app/base/manual-clock.ts'
import { add, now, type WallTime } from '#app/base/time.ts'
import { chatLogsOf, DbChatLogs } from '#app/data/chat/db-chat-logs.ts'
import { DbAppsCalendar } from '#app/data/calendar/db-apps-calendar.ts'
import { DbCalendarEvent } from '#app/data/events/db-calendar-event.ts'
import { DbCalendarUserIndex } from '#app/data/calendar/db-calendar-user-index.ts'
import { DbFileInfo } from '#app/data/file/db-file-info.ts'
import { DbFileInfoSourceType } from '#app/data/file/file-kinds.ts'
import { DbMenstruationAttributes } from '#app/data/menstruation/attributes.ts'
import { DbMenstruation, dbMenstruations } from '#app/data/menstruation/db-menstruation.ts'
import { addPhotos } from '#app/data/menstruation/record-photos.ts'
import { dbTags } from '#app/data/tag/db-tags.ts'
import type { GlobalDecoder } from '#app/link/http/global-decoder.ts'
import { UserProvider } from '#app/link/http/user-provider.ts'
import { UserSession } from '#app/link/session/user-session.ts'
import '#app/shell/schema.ts'
import { CacheAttribute } from '#app/store/cache-attribute.ts'
import { cacheSet } from '#app/store/db-cache.ts'
import { openLocalStore } from '#app/store/local-store.ts'
import { openMirrors } from '#app/store/mirror.ts'
import type { SyncBatch } from '#protocol/names.ts'
import { storeDataVersion } from './data-state.ts'
import { downloadChanges } from './download.ts'
import { offerRows } from './offer-rows.ts'
import { readPosition } from './positions.ts'
import { receiveServerEvent } from './pushes.ts'
import { waitForRecords } from './record-wait.ts'
import { retrySetAside } from './retry-set-aside.ts'
import { setAsideRows } from './set-aside.ts'
import { isReplaced } from './stored-version.ts'
import { SyncEngine } from './sync-engine.ts'
import { uploadDue, uploadRefused } from './upload.ts'

const calendar = 77
const server = UserProvider.instance

/** A reply as the signed calls give it. */
const reply = (payload: JsonMap) =>
  ({ shouldBindWithResponse: async (read: (payload: JsonMap) => unknown) => read(payload) }) as unknown as GlobalDecoder

const batch = (table: string, values: Partial<SyncBatch>): SyncBatch => ({
  ...{ table, upload_files: null, data: [], error: null, last_id: 0, total_number: null },
  ...values,
})

/** Answers uploads as the server does; `change` says what it makes of a row. */
function acceptUploads(change: (row: JsonMap) => JsonMap = () => ({})) {
  // One entry for each syncDb call, holding its batches: sent.length counts requests, and
  // sent[0][0].data has the rows of the first batch.
  const sent: SyncBatch[][] = []
  vi.spyOn(server, 'syncDb').mockImplementation(async (batches) => {
    sent.push(batches as SyncBatch[])
    // The server's id is the uuid plus 1000, so uuid 1 gets 1001. What `change` returns comes last
    // and can override any field, such as `error` for a refusal.
    const take = (row: JsonMap) => ({ ...row, id: Number(row.uuid) + 1000, error: null, ...change(row) })
    return reply({ items: (batches as SyncBatch[]).map((it) => ({ ...it, last_id: 9, data: it.data!.map(take) })) })
  })
  return sent
}

/**
 * Each call takes one page off the list; once it is empty, the reply has no batches, which means
 * no more news.
 */
const offerPages = (...pages: SyncBatch[][]) =>
  vi.spyOn(server, 'syncIncrementalDb').mockImplementation(async () => reply({ items: pages.shift() ?? [] }))

const record = (uuid: number, values: Partial<DbMenstruation> = {}) =>
  DbMenstruation.of({ uuid, calendarUuid: calendar, formName: 'growth', ...values })

/**
 * Each of these rows claims the local id 1, so a merge that went by it would put them on top of
 * one another or of this phone's first row.
 */
const fromServer = (uuid: number, values: JsonMap = {}) => ({
  ...record(uuid).toJson(),
  ...{ id: uuid + 1000, updated_at: '2024-03-05 08:09:10.000000', local_id: 1, ...values },
})

beforeEach(async () => {
  vi.restoreAllMocks()
  await openLocalStore()
  await openMirrors()
  // Both flags are needed by waitForRecords, which otherwise gives up as offline before its first
  // request.
  UserSession.instance.set({ sessionId: 's', userId: 5, networkStatus: true, boostrupComplated: true })
  // ofLoginUser lets rows of calendar 77 go up only because of this place. The option keeps the
  // place in step; after a plain save it would go up too and turn up among the sent batches.
  await DbCalendarUserIndex.of({ userId: 5, calendarUuid: calendar, isSync: true }).save({ isSync: false })
})

const early = '2024-03-05 08:00:00.000000'
const late = '2024-03-05 09:00:00.000000'
const inStep = { isSync: true, isPermanentSync: false, storageMode: 'cloud' as const }

// In the third case the arrived version is later, yet a row on its way up keeps its words. In the
// fourth isSync is true, and the refused edit stands only because its 09:00 is later than the
// arrived 08:00.
test.each<[string, object, string, boolean]>([
  ['a clean row', { ...inStep, updatedAt: early }, late, true],
  ['a clean row, by an earlier version', { ...inStep, updatedAt: late }, early, false],
  ['a file on its way up', { ...inStep, isSync: false, updatedAt: early }, late, false],
  ['a refused edit', { ...inStep, isError: true, updatedAt: late }, early, false],
])('%s is replaced only when nobody loses a word', (_, stored, updatedAt, expected) => {
  expect(isReplaced(stored as never, { updatedAt } as never)).toBe(expected)
})

test('what a server that was set back has read anew is news, even under the same time', async () => {
  const known = record(1, { ...inStep, remoteId: 1001, updatedAt: early })
  await known.save({ isSync: false })
  // Both versions carry 08:00, so their times can't tell them apart; only the differing
  // location_name makes this one news.
  await receiveServerEvent({ DbMenstruation: fromServer(1, { updated_at: early, location_name: 'lake' }) })
  // The merge updates the very object that was saved, so the tests look at it without reading the
  // row again.
  expect(known.locationName).toBe('lake')
})

test('what somebody else wrote can still be edited after the server has missed it', async () => {
  const theirs = record(1, { ...inStep, userId: 6, remoteId: 1001, updatedAt: early })
  await theirs.save({ isSync: false })
  // By ofLoginUser a row of user 6 goes up for user 5 only while its remoteId is above 0. If being
  // offered again cost it that id, the edit below would wait until user 6 is back.
  await offerRows({ lost: [{ table: 'DbMenstruation', id: 1001, uuid: 1, isGone: true }], userId: 5 })
  const sent = acceptUploads()
  theirs.locationName = 'lake'
  await theirs.save()
  await uploadDue()
  expect(sent).toMatchObject([[{ data: [{ uuid: 1, location_name: 'lake' }] }]])
})

const bottle = (amount: string, content: string) => JSON.stringify({ baby_bottle: { sub_weight: amount, category: content } })

/** A bottle that all phones know, of which this one has changed the amount at nine. */
async function editedBottle() {
  offerPages([batch('DbMenstruation', { last_id: 1, data: [fromServer(1, { content: bottle('60', '奶粉') })] })])
  await downloadChanges()
  const record = (await dbMenstruations.where({ uuid: 1 }).first())!
  // Set before the edit, so that this phone's version is of 09:00, after the common one of
  // 08:09:10. The tests place the other versions around it: 08:30 is earlier, 10:00 later.
  setClock(new ManualClock('2024-03-05T09:00'))
  record.dataString = bottle('90', '奶粉')
  await record.save()
  return record
}

/**
 * Here somebody else has changed the content from 奶粉 to 母乳 and left the amount at 60. Joined with
 * this phone's 90 it makes 90 of 母乳.
 */
const theirs = (time: string, values: JsonMap = {}) => fromServer(1, { content: bottle('60', '母乳'), updated_at: time, ...values })

// Only the third road fills `answers`, from which acceptUploads then replies. The row leaves out
// its local_id there, since it would override the one that was sent and by which the answer finds
// its row.
test.each<[string, (row: JsonMap, answers: JsonMap[]) => unknown]>([
  ['comes down', async (row) => {
    offerPages([batch('DbMenstruation', { last_id: 2, data: [row] })])
    await downloadChanges()
  }],
  ['is pushed', (row) => receiveServerEvent({ DbMenstruation: row })],
  ['answers the upload', ({ local_id: _, ...row }, answers) => answers.push(row)],
])('two people change one bottle apart from each other, and both changes go up at once, when the other version %s', async (_, arrive) => {
  const record = await editedBottle()
  const answers: JsonMap[] = []
  const sent = acceptUploads(() => answers.pop() ?? {})
  await arrive(theirs('2024-03-05 10:00:00.000000'), answers)
  await uploadDue()
  // On the third road the phone first sends its own version, gets the other one as the answer,
  // joins both and sends again within the same run, hence the last request. The joined version is
  // one microsecond later than the later of the two, so it counts as newer than either.
  expect(sent.at(-1)).toMatchObject([{ data: [{ content: bottle('90', '母乳'), updated_at: '2024-03-05 10:00:00.000001' }] }])
  expect(record).toMatchObject({ dataString: bottle('90', '母乳'), isSync: true, agreed: undefined })
})

// All three start from 60 of 奶粉, and 90 was sent without an answer. In the first, their 90 is this
// phone's own amount, so 120 stands and only 母乳 is taken over. In the second nothing in the
// version is new; measured against 60, the 90 would look like their change and come back. In the
// third the amount is theirs, 100, and the content ours, 豆奶.
test.each([
  ['undoes no later edit of the same value', bottle('120', '奶粉'), '10:00:00.000000', bottle('90', '母乳'), bottle('120', '母乳')],
  ['does not bring back what was taken back since', bottle('60', '奶粉'), '09:00:00.000000', bottle('90', '奶粉'), bottle('60', '奶粉')],
  ['is undone by no later edit of another', bottle('90', '豆奶'), '09:00:00.000500', bottle('100', '奶粉'), bottle('100', '豆奶')],
])('what others made of a version whose answer was lost %s', async (_, edited, time, content, joined) => {
  const record = await editedBottle()
  // The version is already handed over when the call fails, so the phone must reckon with others
  // having seen it. Only this one call fails.
  vi.spyOn(server, 'syncDb').mockRejectedValueOnce(new Error('network error'))
  await expect(uploadDue()).rejects.toThrow('network')
  record.dataString = edited
  await record.save()
  await receiveServerEvent({ DbMenstruation: theirs(`2024-03-05 ${time}`, { content }) })
  expect(record.dataString).toBe(joined)
})

test('what is still on its way to the server counts, though another version of the same time has come down', async () => {
  const record = await editedBottle()
  vi.spyOn(server, 'syncDb').mockRejectedValueOnce(new Error('network error'))
  await expect(uploadDue()).rejects.toThrow('network')
  // This has the same time as the version just sent but another content: 60 of 母乳 against 90 of
  // 奶粉. Both must be remembered, so the time alone can't identify a version.
  await receiveServerEvent({ DbMenstruation: theirs('2024-03-05 09:00:00.000000') })
  record.dataString = bottle('120', '母乳')
  await record.save()
  // Their 90 is what this phone sent at nine, so it is no change by others and the local 120
  // stands. Had the sent version been forgotten, it would look like somebody else's later edit.
  await receiveServerEvent({ DbMenstruation: theirs('2024-03-05 10:00:00.000000', { content: bottle('90', '母乳') }) })
  expect(record.dataString).toBe(bottle('120', '母乳'))
})

test('a change that the server never takes from this phone is given up, others beside it stand', async () => {
  const record = await editedBottle()
  record.userId = 99
  await record.save()
  // The answer takes back only the user_id and is one microsecond later than what was sent, so it
  // can't pass for an acceptance of the sent version.
  acceptUploads(({ updated_at }) => ({ user_id: 0, updated_at: add(updated_at as WallTime, { microseconds: 1 }) }))
  // Two runs have to be enough: a row that went on insisting on 99 would still be dirty after them
  // and go up for ever.
  for (const _ of [1, 2]) await uploadDue()
  expect(record).toMatchObject({ isSync: true, userId: 0, dataString: bottle('90', '奶粉') })
})

// This phone's edit is of 09:00. The deletion of 10:00 wins with its whole content, 60 of 母乳, and
// the edit is gone; that of 08:30 changes nothing, and the edit still waits to go up.
test.each([
  ['later', '2024-03-05 10:00:00.000000', { isDelete: true, isSync: true, dataString: bottle('60', '母乳') }],
  ['earlier', '2024-03-05 08:30:00.000000', { isDelete: false, isSync: false, dataString: bottle('90', '奶粉') }],
])('a deletion is joined with nothing: when it is the %s version, %s, one of both stands whole', async (_, time, expected) => {
  const record = await editedBottle()
  await receiveServerEvent({ DbMenstruation: theirs(time, { is_delete: true }) })
  expect(record).toMatchObject(expected)
})

test('two people who bring one deleted record back apart both keep what they wrote in it', async () => {
  await receiveServerEvent({ DbMenstruation: fromServer(1, { content: bottle('60', '奶粉'), is_delete: true }) })
  const record = (await dbMenstruations.where({ uuid: 1 }).first())!
  await Object.assign(record, { isDelete: false, dataString: bottle('90', '奶粉') }).save()
  // This version isn't deleted either, so both sides have undone the deletion. The deleted version
  // still serves as the common one: from 60 to 90 is the change made here, from 奶粉 to 母乳 the one
  // made there.
  await receiveServerEvent({ DbMenstruation: theirs('2024-03-05 10:00:00.000000') })
  expect(record).toMatchObject({ isDelete: false, dataString: bottle('90', '母乳') })
})

// The lists are what was ticked before, here, there, and after the join. In the first case 钙片 is
// removed here and 感冒药 added there, which leaves 感冒药 alone; in the third each side removes another
// one, so nothing is left and the record ends as deleted.
test.each([
  ['the only one is taken back here and another one added there', ['钙片'], [], ['钙片', '感冒药'], ['感冒药']],
  ['another one is added here and the only one taken back there', ['钙片'], ['钙片', '感冒药'], [], ['感冒药']],
  ['each takes back one of the last two', ['钙片', '感冒药'], ['钙片'], ['感冒药'], []],
])('of what is ticked on a day all changes count when %s', async (_, before, ours, theirs, joined) => {
  // With its last tick the record is deleted, as it stands.
  const ticked = (medicine: string[]) =>
    ({ dataString: JSON.stringify({ medicine: medicine.length ? medicine : before }), isDelete: !medicine.length })
  // A record without ticks still carries the list from before, and only isDelete tells that
  // nothing is ticked. The join must therefore take a deleted record as an empty list, or its old
  // ticks would return.
  const arrive = (medicine: string[], updatedAt: WallTime) =>
    receiveServerEvent({ DbMenstruation: record(1, { formName: 'medicine', ...ticked(medicine), updatedAt }).toJson() })
  await arrive(before, '2024-03-05 08:00:00.000000')
  const known = (await dbMenstruations.where({ uuid: 1 }).first())!
  await Object.assign(known, ticked(ours)).save()
  await arrive(theirs, '2024-03-05 10:00:00.000000')
  expect([known.data.medicine, known.isDelete]).toEqual([joined, !joined.length])
})

test('what comes down takes no other row\'s place, and a row that can\'t be read waits for an app that can', async () => {
  const own = record(1, { location: '1,2' })
  await own.save()
  // Without calendar_uuid and user_id this tag can't be read. Adding them to the stored JSON
  // further down plays the part of an app version that can.
  const unreadable = { id: 7, uuid: 6, name: 'diary', updated_at: early }
  offerPages([
    batch('DbMenstruation', { last_id: 40, data: [fromServer(2), fromServer(3)], total_number: 3 }),
    batch('DbTags', { last_id: 50, data: [unreadable] }),
  ], [batch('DbMenstruation', { last_id: 41, data: [fromServer(4)], total_number: 1 })])
  await downloadChanges()
  expect(await dbMenstruations.where().sort('uuid').values('uuid')).toEqual([1, 2, 3, 4])
  // The position of DbTags moves on to 50 although its only row was unreadable. The server won't
  // be asked for that row again, so the copy set aside is what saves it.
  expect([await readPosition('DbMenstruation'), await readPosition('DbTags')]).toEqual([41, 50])

  const [waiting] = await setAsideRows.where().find()
  waiting!.content = JSON.stringify({ ...unreadable, calendar_uuid: calendar, user_id: 5 })
  await waiting!.save()
  await retrySetAside()
  expect([await dbTags.where().values('name'), await setAsideRows.where().count()]).toEqual([['diary'], 0])
})

test('a sum beyond all numbers costs no row, an id beyond them its own alone', async () => {
  const wire = JSON.stringify([fromServer(2, { reserved_number_fields3: 1234 }), fromServer(3, { uuid: 5678 }), fromServer(4)])
  // The numbers go in as text because a literal would be rounded before it was written:
  // 9007199254740993 is 2^53 + 1, which a double can't hold. A rounded uuid would name another
  // row, so row 3 is dropped, while row 2 survives its oversized sum.
  const sent = wire.replace('1234', '99999999999999999999').replace('5678', '9007199254740993')
  await receiveServerEvent({ DbMenstruation: parseJson(sent) })
  expect(await dbMenstruations.where().sort('uuid').values('uuid')).toEqual([2, 4])
})

test('new rows without a uuid stay apart, however often they are pushed', async () => {
  // readRow gives rows without a uuid the value 0, so these share it and only the server's id
  // tells them apart. 1002 comes twice in each push and must still make one row.
  const pushed = [2, 3, 2].map((id) => fromServer(id, { uuid: null }))
  await receiveServerEvent({ DbMenstruation: pushed })
  await receiveServerEvent({ DbMenstruation: pushed })
  expect(await dbMenstruations.where().sort('remoteId').values('remoteId')).toEqual([1002, 1003])
})

test('everything that waits goes up, the oldest first; what must not or can\'t, doesn\'t hold it up', async () => {
  const broken = record(200)
  // JSON can't hold a BigInt, so writing this row for the request throws. It is saved first and
  // would block the 121 rows behind it if its failure ended the run.
  broken.toJson = () => ({ depth: 1n })
  // The first isn't due for another 61 minutes, the second is held back by its form, and the third
  // lies in calendar 78, where user 5 has no place.
  const held = [
    record(201, { syncAt: add(now(), { minutes: 61 }) }),
    record(202, { formName: 'voice_record' }),
    record(203, { calendarUuid: 78 }),
  ]
  for (const row of [broken, ...held]) await row.save()
  for (let uuid = 1; uuid <= 120; uuid++) await record(uuid).save()
  // A due time this far ahead comes from a wrong clock and isn't waited for, unlike the 61 minutes
  // above.
  const heldByWrongClock = record(121, { syncAt: '2999-01-01 00:00:00.000000' })
  await heldByWrongClock.save()
  const sent = acceptUploads()
  await uploadDue()
  // The 120 plain rows and the one with the wrong clock make 121, sent in batches of at most 50:
  // 50 + 50 + 21.
  expect(sent.map(([batch]) => batch!.data!.length)).toEqual([50, 50, 21])
  expect(sent[0]![0]!.data?.[0]).toMatchObject({ uuid: 1 })
  expect(await dbMenstruations.where({ isSync: false }).values('uuid')).toEqual([201, 202, 203])
  // A row that can't be sent counts as settled with an error, so it isn't tried again in every
  // run.
  expect(broken).toMatchObject({ isError: true, isSync: true })
  // The replies carry a last_id of 9, but an upload must not store it: other people's changes
  // before that point would never be fetched.
  expect(await readPosition('DbMenstruation')).toBeUndefined()
})

test('new rows wait for their author, for a new calendar, and for his return to one that he left', async () => {
  const fresh = DbAppsCalendar.of({ uuid: 78, userId: 5 })
  await fresh.save()
  await DbCalendarUserIndex.of({ userId: 5, calendarUuid: 78 }).save()
  await record(1, { userId: 6 }).save()
  await record(2, { userId: 6, remoteId: 1002 }).save()
  await record(3, { userId: 5, calendarUuid: 78 }).save()
  // The deleted place shows that the user has left calendar 79.
  await DbCalendarUserIndex.of({ userId: 5, calendarUuid: 79, isDelete: true, isSync: true }).save({ isSync: false })
  await record(4, { userId: 5, calendarUuid: 79 }).save()
  const sent = acceptUploads()
  await uploadDue()
  const rows = sent.map((batches) => batches.map(({ table, data }) => [table, ...data!.map(({ uuid }) => uuid)]))
  // The new calendar goes first, together with the user's place in it and row 2, which the server
  // knows already as 1002 though user 6 wrote it. Row 3 follows in a second request, once its
  // calendar has an id at the server. Row 1 waits for user 6, and row 4 for an invitation to
  // calendar 79.
  expect(rows).toMatchObject([
    [['DbAppsCalendar', 78], ['DbMenstruation', 2], ['DbCalendarUserIndex', expect.any(Number)]],
    [['DbMenstruation', 3]],
  ])

  UserSession.instance.set({ userId: 6 })
  // Being the author isn't enough: without a place in calendar 77 row 1 would stay here for user 6
  // as well.
  await DbCalendarUserIndex.of({ userId: 6, calendarUuid: calendar, isSync: true }).save({ isSync: false })
  await uploadDue()
  expect(sent.at(-1)).toMatchObject([{ data: [{ uuid: 1 }] }])
})

test('a photo that was added goes up before its record, but holds up no words', async () => {
  const networkUri = 'https://a.test/upload/record/MjAyNC0wMw==/5-9.jpg?d=1'
  const file = new DbFileInfo(DbFileInfoSourceType.record, { userId: 5, uniqueNumber: 9, networkUri })
  await file.save()
  const [changed, edited] = [record(1, { formName: 'voice_record' }), record(2, { formName: 'voice_record' })]
  for (const row of [changed, edited]) {
    row.setAttr(DbMenstruationAttributes.isSkipGptRequest, true)
    await Object.assign(row, { isSync: true }).save({ isSync: false })
    addPhotos(row, [networkUri])
    await row.save({ yields: true })
  }
  // Both rows have a photo whose file isn't up yet. The edited words send this one without
  // waiting, while the other stays until its file is in step.
  edited.locationName = 'park'
  await edited.save()
  const sent = acceptUploads()
  await uploadDue()
  expect(sent.flat()).toMatchObject([{ data: [{ uuid: 2 }] }])

  await Object.assign(file, { isSync: true }).save({ isSync: false })
  // Clearing syncAt makes the row due now, so that only the file could still hold it back.
  await Object.assign(changed, { syncAt: undefined }).save({ isSync: false })
  await uploadDue()
  expect(changed.isSync).toBe(true)
})

const memo = (uuid: number, values: Partial<DbCalendarEvent>) =>
  DbCalendarEvent.of({ uuid, calendarUuid: calendar, eventType: ['notes'], title: 'secret', ...values })

test.each([
  ['local', record],
  ['smart', record],
  ['local', memo],
  ['smart', memo],
] as const)('of private entries (%s) only deletions that the server must know leave the phone, without a word', async (storageMode, make) => {
  const secret = { storageMode, locationName: 'secret' }
  await make(1, secret).save()
  await make(2, { ...secret, isDelete: true }).save()
  await make(3, { ...secret, isDelete: true, remoteId: 1003 }).save()
  const sent = acceptUploads()
  await uploadDue()
  expect(sent.flat()).toMatchObject([{ data: [{ uuid: 3, id: 1003, is_delete: true, calendar_uuid: calendar }] }])
  // Searching the whole request finds the word in whichever field it might travel.
  expect(JSON.stringify(sent)).not.toContain('secret')
})

test('what was shared and then edited in private keeps both sides\' words, even when others delete it', async () => {
  const record = await editedBottle()
  await Object.assign(record, { storageMode: 'smart' }).save({ isSync: false })
  const sent = acceptUploads()
  const hear = (values: JsonMap) => receiveServerEvent({ DbMenstruation: [fromServer(1, { updated_at: late, ...values })] })
  await hear({ content: bottle('60', '母乳') })
  expect(record.dataString).toBe(bottle('90', '母乳'))
  await hear({ is_delete: true, updated_at: '2024-03-05 10:00:00.000000' })
  await uploadDue()
  expect(record).toMatchObject({ isDelete: false, storageMode: 'smart', dataString: bottle('90', '母乳') })
  expect(sent).toEqual([])
})

test('an edit made while its row is at the server stays dirty; a refused row waits until it is sent again', async () => {
  const [edited, refused] = [record(1), record(2, { isSync: true, updatedAt: early })]
  await edited.save()
  await refused.save({ isSync: false })
  await Object.assign(refused, { locationName: 'lake' }).save()
  acceptUploads(({ uuid }) => (uuid === 2 ? { error: '你不是这个日历的成员' } : {}))
  // Not awaited, so that the edit below falls between the sending of the row and its answer.
  const upload = uploadDue()
  await vi.waitFor(() => expect(server.syncDb).toHaveBeenCalled())
  edited.locationName = 'park'
  await edited.save()
  await upload
  // The answer still brings the server's id, 1001, but the row's time is no longer the one that
  // was sent, so it isn't marked as in step and goes up once more.
  expect(edited).toMatchObject({ isSync: false, remoteId: 1001, locationName: 'park' })
  expect(refused).toMatchObject({ isError: true, error: '你不是这个日历的成员' })

  // The first row answered takes this, the refused one; later rows get a plain acceptance. With
  // is_news the server says that it kept its own version and left the sent one aside.
  const news = [{ is_news: true, updated_at: add(now(), { minutes: 1 }), location_name: null, event_date: early }]
  acceptUploads(() => news.pop() ?? {})
  await uploadRefused()
  await uploadDue()
  // The date comes from the server's version and 'lake' from here, although the other version is
  // later and has no location. The join makes the row dirty again, and uploadDue then brings it in
  // step.
  expect(refused).toMatchObject({ isError: false, error: undefined, remoteId: 1002, isSync: true, locationName: 'lake', date: early })
})

test('the answer takes the place of the row that waited for it, however fast this phone’s clock is; only who asked sees it', async () => {
  const waiting = DbChatLogs.of({ uuid: 3, role: 'assistant', calendarUuid: calendar, isPermanentSync: true })
  await waiting.save()
  // `early` lies before the time of the waiting row. Judged by time alone the answer would be
  // older and be dropped.
  const answer = { ...waiting.toJson(), id: 1003, context: '你好', updated_at: early }
  await receiveServerEvent({ DbChatLogs: [answer] })
  expect(waiting).toMatchObject({ remoteId: 1003, context: '你好', isSync: true, isPermanentSync: false })
  // A function, since the same query is to be asked for each of the two users.
  const chat = () => chatLogsOf({ chatSessionId: 0, calendarUuid: calendar }).count()
  expect(await chat()).toBe(1)
  UserSession.instance.set({ userId: 6 })
  expect(await chat()).toBe(0)
})

test('awaited records are asked for until they are here, but not for ever', async () => {
  const answers: JsonMap[] = [{ action: 'continue' }, { action: 'data', data: { DbMenstruation: fromServer(1) } }]
  const wait = vi.spyOn(server, 'waitNewMessage').mockImplementation(async () => reply(answers.shift() ?? { action: 'continue' }))
  await waitForRecords('{"DbMenstruation":{"id":1001}}')
  // The first reply brings nothing and the second the record, so the count in the store ends the
  // wait.
  expect(wait).toHaveBeenCalledTimes(2)
  await waitForRecords('{"DbMenstruation":{"id":5}}')
  // Id 5 never comes, so the wait ends at its limit of 11 requests: 2 + 11 = 13.
  expect(wait).toHaveBeenCalledTimes(13)
})

test('with the switch for it off nothing is synced by itself; the next run after it is on again sends what waited', async () => {
  const clock = new ManualClock('2024-03-05T08:00')
  setClock(clock)
  const [sent, asked] = [acceptUploads(), offerPages()]
  // Without a data version the engine's passes end before they do anything, and the test would
  // hold even if the switch were ignored.
  await storeDataVersion(1)
  await cacheSet(CacheAttribute.dataSync, false)
  const engine = new SyncEngine()
  await engine.start()
  await record(1).save()
  // Two of the engine's periods of 300 seconds go by, each of which would start a pass if the
  // switch were on.
  await clock.advance(600_000)
  expect([sent.length, asked.mock.calls.length]).toEqual([0, 0])
  await cacheSet(CacheAttribute.dataSync, true)
  // Nothing tells the engine of the switch, so the row goes up with the next period.
  await clock.advance(300_000)
  await vi.waitFor(() => expect(sent).toHaveLength(1))
  // Ends its timers and watchers, so that it doesn't go on into the next test.
  engine.close()
})

test('what becomes due while something else is saved doesn\'t wait as long as that', async () => {
  const clock = new ManualClock('2024-03-05T08:00')
  setClock(clock)
  const sent = acceptUploads()
  offerPages()
  await storeDataVersion(1)
  const engine = new SyncEngine()
  await engine.start()
  const save = async (uuid: number, seconds: number) => {
    await record(uuid, { syncAt: add(now(), { seconds }) }).save()
    // Here the database answers without a timer: by the next one the engine has heard of it and set its own.
    await new Promise((done) => setTimeout(done))
  }
  await save(1, 3)
  // Row 1 is due after 3000 ms and the engine's timer is set one millisecond later, at 3001. At
  // 3000.5 the row is due but the timer hasn't run. Saving row 2 now finds only its own due time,
  // 240 seconds away, which must not replace the earlier timer.
  await clock.advance(3000.5)
  await save(2, 240)
  await clock.advance(1000)
  await vi.waitFor(() => expect(sent).toHaveLength(1))
  engine.close()
})

test('what becomes due while others are on their way goes up right after them', async () => {
  const clock = new ManualClock('2024-03-05T08:00')
  setClock(clock)
  offerPages()
  await storeDataVersion(1)
  await record(1).save()
  await record(2, { syncAt: add(now(), { seconds: 1 }) }).save()
  // Two seconds pass while row 1 is being answered, so row 2, due after one second, becomes due in
  // the middle of the pass.
  const sent = acceptUploads(() => (void clock.advance(2000), {}))
  const engine = new SyncEngine()
  await engine.start()
  expect(sent).toHaveLength(1)
  // The engine looks for due times since the beginning of the pass, finds that of row 2 already
  // past and comes back after one millisecond. Counted from the end of the pass, row 2 would be
  // overlooked until the next period.
  await clock.advance(1000)
  await vi.waitFor(() => expect(sent).toHaveLength(2))
  engine.close()
})
