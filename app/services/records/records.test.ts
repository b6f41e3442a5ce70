/*
 * Takes records through publishing, answering, editing, deleting and moving between private and
 * cloud storage, against one server that is started for the whole run. This phone acts through the
 * app's own services, while `other`, a second client with the same phone number, reads the
 * server's rows and plays the rival device. Uploads and downloads are mostly driven by hand, and
 * polling helpers wait for what the socket and the assistant do in between. The calendar, the
 * session and the connection are shared, so a test that changes the storage mode or goes offline
 * has to put it back. Later tests set the server back to an earlier copy and check that both sides
 * agree again.
 */
import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import { toMap } from '#app/base/json.ts'
import { now } from '#app/base/time.ts'
import { DbApps } from '#app/data/apps/db-apps.ts'
import { DbAppsCalendar, getCalendar } from '#app/data/calendar/db-apps-calendar.ts'
import { dbCreateAppCalendar } from '#app/data/calendar/db-calendar-user-index.ts'
import { DbFileInfo } from '#app/data/file/db-file-info.ts'
import { DbFileInfoSourceType } from '#app/data/file/file-kinds.ts'
import { toNetworkAddress } from '#app/data/file/file-reference.ts'
import { loadFile } from '#app/data/file/local-copy.ts'
import { DbMenstruation, dbMenstruations } from '#app/data/menstruation/db-menstruation.ts'
import { VoiceRecordContext } from '#app/data/menstruation/voice-record-context.ts'
import type { StorageMode } from '#app/data/record/storage-mode.ts'
import { DbTags } from '#app/data/tag/db-tags.ts'
import { DbUser } from '#app/data/user/db-user.ts'
import { compute } from '#app/link/compute/compute.ts'
import { uploadFile } from '#app/link/files/upload-file.ts'
import { uploadNow } from '#app/link/files/upload-now.ts'
import { UploadProvider } from '#app/link/http/upload-provider.ts'
import { UserProvider } from '#app/link/http/user-provider.ts'
import { UserSession } from '#app/link/session/user-session.ts'
import { WebSocketController } from '#app/link/socket/web-socket-controller.ts'
import { connectivity } from '#app/platform/connectivity.ts'
import { downloadChanges } from '#app/link/sync/download.ts'
import { DataUpgrade } from '#app/link/sync/data-upgrade.ts'
import '#app/data/collections.ts'
import { uploadDue, uploadRefused } from '#app/link/sync/upload.ts'
import { files } from '#app/platform/files.ts'
import { getChatSession } from '../chat/chat-service.ts'
import { hearEarlier } from '../speech/hear-earlier.ts'
import { loginResponse } from '../calendars/login-calendars.ts'
import { getMainCalendar } from '../calendars/user-calendars.ts'
import { MenstruationServices } from './menstruation-services.ts'
import { moveToCloud } from './move-to-cloud.ts'
import { countPrivateEntries } from '#app/data/record/private-entries.ts'
import { paths } from '#protocol/names.ts'
import { bytesASecond, waveHeader } from '#protocol/wave.ts'
import { runWithServer } from '#app/link/testing/run-with-server.ts'
import { wordLists } from '#server/assistant/word-lists.ts'
import { openRecordServices } from './open-record-services.ts'
import { SyncData } from './move-all-to-cloud.ts'
import { writeText } from './write-text.ts'

const phone = '13800000001'
let server: Awaited<ReturnType<typeof runWithServer>>
let other: Awaited<ReturnType<typeof server.phone>>['client']
let calendar: DbAppsCalendar

/** The server takes it over when it starts. */
const answer = vi.spyOn(wordLists, 'answer')

// The order matters: the services open against a running server, and the main calendar is looked
// up after the login. `other` comes last and is a session of its own, so what it downloads shows
// the server's state and not this phone's.
beforeAll(async () => {
  server = await runWithServer()
  await openRecordServices()
  await DbApps.of({ id: 85, formName: 'voice_record' }).save()
  await logIn()
  calendar = getCalendar(getMainCalendar()!.uuid)!
  other = (await server.phone(phone)).client
})
afterAll(() => server.close())

/**
 * Goes through the real login by text message. The code is the last four characters of the newest
 * matching line that the server has logged; findLast matters because a later test logs in again
 * and an older code would still be in the list. It returns once the connection is up.
 */
async function logIn() {
  await UserProvider.instance.sendPhoneSms(phone)
  const code = server.lines.findLast((line) => line.startsWith(`sms ${phone}`))!.slice(-4)
  const reply = await UserProvider.instance.loginForPhone(phone, code)
  const answer = (await reply.responseMessage()) as { session_id: string }
  await UserSession.instance.login(answer.session_id, await reply.shouldBind(DbUser, 'app_user_info'))
  await loginResponse(answer)
  await isConnected()
}

/**
 * Changes the calendar that all tests share, so those that switch to 'smart' or 'local' end up
 * switching back to 'cloud'. The promise has to be awaited for the mode to be saved before the
 * next entry.
 */
function keepEntries(mode: StorageMode) {
  calendar.setStorageModel(mode)
  return calendar.save()
}

/**
 * Polls until the session reports the expected state. After a cut, a test waits for false first
 * and then for true; waiting for true alone could pass before the loss was noticed.
 */
const isConnected = (expected = true) =>
  vi.waitFor(() => expect(UserSession.instance.networkStatus).toBe(expected))

const publish = (say: string) =>
  MenstruationServices.webSocketSendRecordContext(calendar, { recordContext: VoiceRecordContext.of({ say }) })

/**
 * Matches by uuid, because the server's ids can be given out again after it is set back. The
 * result is a list so that a record stored twice shows as two rows. A deleted record still has its
 * row, with is_delete set.
 */
const atServer = async ({ uuid }: DbMenstruation) =>
  (await other.download('DbMenstruation')).filter((row) => row.uuid === uuid)

/**
 * Each attempt runs an upload pass before it looks, so this helper also pushes waiting changes
 * out. A pass that throws counts as a failed attempt and is tried again until the wait runs out.
 */
const isAnswered = (record: DbMenstruation) =>
  vi.waitFor(async () => {
    await uploadDue()
    expect(record).toMatchObject({ isRequesting: false, isSync: true, isPermanentSync: false })
  })

test('a published record gets its answer piece by piece, and is on the server once', async () => {
  const record = await publish('今天和奶奶去公园')
  // The word count is by character here: 今天和奶奶去公园 has eight.
  expect(record).toMatchObject({ isRequesting: true, isPermanentSync: true, wordCount: 8 })
  await vi.waitFor(() => expect(record.analyzeResults?.context).toMatch(/^（测试/))
  // The text has begun while the request is still open, which proves that the answer arrives in
  // pieces and not in one go at the end.
  expect(record.isRequesting).toBe(true)
  await isAnswered(record)
  const rows = await atServer(record)
  expect(rows).toHaveLength(1)
  const results = toMap(toMap(rows[0]!.attribute)!.GptAnalyzeResults)
  expect(results?.Context).toBe(record.analyzeResults?.context)
  await downloadChanges()
  expect(record).toMatchObject({ remoteId: rows[0]!.id, isSync: true })
})

test('what is written, edited and deleted without network arrives once when it is back', async () => {
  const old = await publish('昨天的记录')
  const edited = await publish('散步')
  // Both records have to be settled and downloaded before the network goes, so that what follows
  // is an edit and a deletion of rows the server already knows.
  await Promise.all([old, edited].map(isAnswered))
  await downloadChanges()

  connectivity.set(false)
  await isConnected(false)
  const written = await publish('没有网络')
  const note = await MenstruationServices.websocketSendCommentContext('a walk in the park', written)
  edited.voiceRecordContext.say = '跑步'
  edited.updateContext()
  await edited.editorSave()
  await old.delete()
  // The moment is over for which a deletion waits.
  await Object.assign(old, { syncAt: undefined }).save({ isSync: false })
  // From here four kinds of change wait together: a new record, a comment on it, an edit and a
  // deletion.
  connectivity.set(true)
  await isConnected()

  await uploadDue()
  await uploadDue()
  await isAnswered(written)
  await uploadDue()
  const texts = [written, note, edited].map(async (record) =>
    (await atServer(record)).map(({ content }) => content),
  )
  // Each record must give a list with exactly one text, equal to its local dataString. A second
  // arrival would make the list longer and fail, even if the text was right.
  expect(await Promise.all(texts)).toEqual([written, note, edited].map(({ dataString }) => [dataString]))
  expect(note.say).toBe('a walk in the park')
  expect(written.getCommentCount()).toBe(1)
  // The deletion arrives as a mark on the row; the row itself stays in the download.
  expect(await atServer(old)).toMatchObject([{ is_delete: true }])
  await isAnswered(edited)
  expect(edited.analyzeResults?.context).toContain('跑步')
})

test('what follows up a record that somebody has deleted meanwhile stands by itself', async () => {
  const record = await publish('外婆来了')
  await record.delete()
  const note = await MenstruationServices.websocketSendCommentContext('带了粽子', record)
  // The comment gets no parent, since its record is deleted. The record was deleted right after it
  // was published, and its open request has to end with it.
  expect([note.getParentUuid(), record.isRequesting]).toEqual([undefined, false])
})

test('an edit during the analysis is what the server keeps and the assistant answers', async () => {
  const record = await publish('我很难过')
  // Waiting for the first piece puts the edit in the middle of the analysis. Without it the edit
  // could come before the assistant had started, and the test would show nothing about a running
  // answer.
  await vi.waitFor(() => expect(record.analyzeResults?.context).toMatch(/^（测试/))
  record.voiceRecordContext.say = '我很开心'
  record.updateContext()
  await record.editorSave()
  await isAnswered(record)
  expect(record.analyzeResults?.context).toContain('我很开心')
  expect(await atServer(record)).toMatchObject([{ content: record.dataString }])
})

// Each row prepares a record and hands back the way to save it. The preparation runs before the
// other device's edit and the returned function after it, so that the two edits really cross.
test.each([
  ['over the socket', async (record: DbMenstruation) => {
    await isAnswered(record)
    return () => record.editorSave()
  }],
  ['by the uploader', async (record: DbMenstruation) => {
    await isAnswered(record)
    return () => record.save()
  }],
  ['after a first upload whose answer was lost', async (record: DbMenstruation) => {
    // The server takes the upload but its reply never comes, so uploadDue throws although the row
    // is stored. The phone then holds a record it believes unsent, and sending it again must not
    // lose the rival's edit.
    server.controls.next('/sync', 'lost')
    await expect(uploadDue()).rejects.toThrow()
    return () => record.save()
  }],
])('edits that cross on their way to the server are joined: %s', async (road, send) => {
  // Only the socket case asks for an analysis, which is why the check for a new answer at the end
  // is limited to it.
  const recordContext = VoiceRecordContext.of({ say: '去公园', textIsNeedAiAnalysis: road === 'over the socket' })
  const record = await MenstruationServices.webSocketSendRecordContext(calendar, { recordContext })
  const save = await send(record)
  const [row] = await atServer(record)
  // The other device changes the place while this phone, which hasn't downloaded that, changes the
  // words. The two edits touch different fields, so the joined record has to keep both: 西湖 as its
  // place and 去湖边 as its text.
  await other.upload({ DbMenstruation: [{ ...row, location_name: '西湖', updated_at: now() }] })
  record.voiceRecordContext.say = '去湖边'
  record.updateContext()
  await save()
  await isAnswered(record)
  expect(record).toMatchObject({ locationName: '西湖', say: '去湖边' })
  expect(await atServer(record)).toMatchObject([{ location_name: '西湖', content: record.dataString }])
  if (road === 'over the socket') expect(record.analyzeResults?.context).toContain('去湖边')
})

test('who asks again about a record that others have changed unseen is answered at once', async () => {
  const record = await publish('去公园')
  await isAnswered(record)
  const [row] = await atServer(record)
  // This phone still holds 去公园 when it asks again, because nothing has been downloaded since. The
  // answer must speak of 去海边, the text that the server has.
  await other.upload({ DbMenstruation: [{ ...row, content: String(row!.content).replace('公园', '海边'), updated_at: now() }] })
  await record.retryRequestGpt()
  await vi.waitFor(async () => {
    await downloadChanges()
    expect(record.analyzeResults?.context).toContain('去海边')
  })
})

test('what is still being typed into a record does not go up with a question about it', async () => {
  const record = await publish('去公园')
  await isAnswered(record)
  await downloadChanges()
  // Set but deliberately not saved, like a field with the cursor still in it. The question goes
  // out right after, and the server's location has to stay null.
  record.locationName = '西'
  await record.retryRequestGpt()
  await vi.waitFor(async () => {
    await downloadChanges()
    expect(record.isRequesting).toBe(false)
  })
  expect(await atServer(record)).toMatchObject([{ location_name: null }])
})

test('an answer that a broken link has swallowed comes with the next download', async () => {
  const record = await publish('信号不好')
  await vi.waitFor(() => expect(record.analyzeResults?.context).toMatch(/^（测试/))
  // The cut comes after the first piece, so the rest of the answer can't use the old socket. The
  // loop below downloads without uploading, which shows that the download alone brings the end of
  // the answer.
  server.controls.cutSockets()
  await isConnected(false)
  await isConnected()
  await vi.waitFor(async () => {
    await downloadChanges()
    expect(record).toMatchObject({ isRequesting: false, isSync: true, isPermanentSync: false })
  })
  expect(record.analyzeResults?.context).toContain('信号不好')
  expect(await atServer(record)).toHaveLength(1)
})

test('the begun answer stays when a version without it comes from the server', async () => {
  // Holds the assistant between its two pieces for as long as the test needs. The replacement
  // serves one question; later ones get the usual answers.
  const rest = Promise.withResolvers<void>()
  answer.mockImplementationOnce(async function* () {
    yield '奶奶一定'
    await rest.promise
    yield '很开心'
  })
  const record = await publish('今天和奶奶去公园')
  await vi.waitFor(() => expect(record.analyzeResults?.context).toBe('奶奶一定'))
  const [row] = await atServer(record)
  const { GptAnalyzeResults: begun, ...others } = toMap(row!.attribute)!
  // The rival version adds a mood to the results as the server holds them at that moment.
  const attribute = JSON.stringify({ ...others, GptAnalyzeResults: { ...toMap(begun), Mood: ['开心'] } })
  await other.upload({ DbMenstruation: [{ ...row, attribute, updated_at: now() }] })
  await downloadChanges()
  await vi.waitFor(() => expect(record.analyzeResults?.mood).toEqual(['开心']))
  // Both sides survive the merge: the mood comes from the downloaded version, the begun text and
  // its progress mark from this phone. Taking the downloaded results whole would wipe the words
  // already on screen.
  expect(record.analyzeResults).toMatchObject({ isProgress: true, context: '奶奶一定' })
  rest.resolve()
  await vi.waitFor(async () => {
    await downloadChanges()
    expect(record.isRequesting).toBe(false)
  })
})

test('private recordings that wait for a network are all heard when it is there', async () => {
  // The header announces one second of sound and as many bytes follow, hence the 1.0 in the
  // expected text. Four go out at the same time, so none may be dropped or refused because another
  // is under way.
  const recording = new File([waveHeader(bytesASecond), new Uint8Array(bytesASecond)], 'voice.wav')
  const heard = await Promise.all(Array.from({ length: 4 }, () => hearEarlier(recording)))
  expect(heard).toEqual(Array(4).fill('（测试语音）收到一段 1.0 秒的录音。'))
})

test('what the socket carried when the app ended is sent after the next start', async () => {
  const record = await publish('突然没电')
  await isAnswered(record)
  // Rebuilds the stored state of an app that stopped in mid-request: no answer, not synced, and
  // still marked isPermanentSync. Opening the services again stands for the next start, after
  // which the upload pass has to pick the record up.
  record.removeGptAnalyzeResults()
  Object.assign(record, { isSync: false, isPermanentSync: true, updatedAt: now() })
  await record.save({ isSync: false })
  await openRecordServices()
  await uploadDue()
  await isAnswered(record)
  expect(record.analyzeResults?.context).toContain('突然没电')
})

test('a record that was refused says why, goes up without the assistant, and can be read later', async () => {
  // The server knows this user in no calendar with the number 999, so the request is refused as
  // coming from a non-member.
  const elsewhere = DbAppsCalendar.of({ uuid: 5, remoteId: 999 })
  const record = await MenstruationServices.webSocketSendRecordContext(elsewhere, {
    recordContext: VoiceRecordContext.of({ say: '别人的日历' }),
  })
  await vi.waitFor(() => expect(record).toMatchObject({ isError: true, isRequesting: false }))
  expect(record.error).toBe('你不是这个日历的成员')
  // Moving the record into the user's own calendar lets it upload. The reason moves from `error`
  // to `failure`: the record is no longer in error, but its card can still tell why there is no
  // answer, until a retry brings one.
  Object.assign(record, { calendarUuid: calendar.uuid, calendarId: calendar.remoteId })
  await record.save({ isSync: false })
  await uploadDue()
  expect(record).toMatchObject({ isSync: true, isError: false, failure: '你不是这个日历的成员' })
  expect(await atServer(record)).toMatchObject([{ content: record.dataString }])
  await record.retryRequestGpt()
  await vi.waitFor(async () => {
    await downloadChanges()
    expect(record.isRetryRequest()).toBe(false)
  })
})

test('an analysis that fails when nobody waits for it any more is told by its card', async () => {
  const record = await publish('重启之后')
  await isAnswered(record)
  // Reopens the request by hand, with no call waiting for its reply. The pushed error can then
  // reach the record only through the uuid it carries, and has to end in `failure` and offer a
  // retry.
  await record.setIsRequesting(true)
  const { uuid, userId } = record
  const failure = { error: '助手很忙', request: '', type: 'SayContextError', data: { local_id: 0, uuid } }
  server.controls.push(userId, 'WebSocketErrorResponse', failure)
  await vi.waitFor(() => expect(record.failure).toBe('助手很忙'))
  expect(record.isRetryRequest()).toBe(true)
})

/**
 * Makes a small photo with a local copy, saved but not yet uploaded. `values` overrides the
 * defaults; tests pass a storageMode here so that the file is kept as privately as its record.
 */
async function photo(values: Partial<DbFileInfo> = {}) {
  const info = new DbFileInfo(DbFileInfoSourceType.record, { calendarId: calendar.remoteId, ...values })
  await loadFile(info, new File([new Uint8Array(9)], 'park.jpg'))
  await info.save()
  return info
}

const publishPhoto = (info: DbFileInfo) =>
  MenstruationServices.webSocketSendRecordContext(calendar, {
    recordContext: VoiceRecordContext.of({ images: [info.getNetworkUri()] }),
  })

test('photos are on the server before their record', async () => {
  const info = await photo()
  const record = await publishPhoto(info)
  await isAnswered(record)
  expect(info.isSync).toBe(true)
  // Fetches the address inside the record itself, so the photo must be stored and the reference
  // must lead to it.
  expect((await fetch(record.voiceRecordContext.images[0]!)).status).toBe(200)
})

/**
 * Unlike isAnswered, this leaves the sync flags alone and looks just at the answer, which fits
 * records that are read but kept on this phone.
 */
const isRead = (record: DbMenstruation, words: string) =>
  vi.waitFor(async () => {
    await uploadDue()
    expect(record.isRequesting).toBe(false)
    expect(record.analyzeResults?.context).toContain(words)
  })

test('the assistant reads what stays here, with and without network, and the server keeps nothing of it until it is moved', async () => {
  // Published while the calendar is still in 'cloud' mode, so the server has its first text. Its
  // later private edit must not replace that text there.
  const shared = await publish('大家都看得到')
  await isAnswered(shared)
  await keepEntries('smart')
  connectivity.set(false)
  await isConnected(false)
  const info = await photo({ storageMode: 'smart' })
  const recordContext = VoiceRecordContext.of({ say: '悄悄话一', images: [info.getNetworkUri()] })
  const written = await MenstruationServices.webSocketSendRecordContext(calendar, { recordContext })
  connectivity.set(true)
  await isConnected()
  // Has to be saved before the record that mentions 旅行, so that the theme exists when the words
  // are read.
  await DbTags.of({ name: '旅行', uuid: 2222222305, calendarUuid: calendar.uuid, tagType: ['fixed'] }).save()
  const spoken = await publish('悄悄话二，体重64公斤，带宝宝去旅行')
  writeText(shared, '悄悄话三')
  await shared.editorSave()
  await isRead(written, '悄悄话一')
  await isRead(spoken, '悄悄话二')
  await isRead(shared, '悄悄话三')
  // 64公斤 in the spoken text becomes the value 64 with the unit kg, and the record can be found by
  // the keyword 体重.
  expect(spoken.getSharedValueByKey('体重')).toMatchObject({ val: 64, unit: 'kg' })
  expect(spoken).toMatchObject({ theme: ['旅行'], themeUuids: ['2222222305'] })
  await vi.waitFor(async () => expect(await dbMenstruations.where(({ keywords }) => keywords.has('体重')).find()).toEqual([spoken]))
  const before = await atServer(shared)
  expect(before).toMatchObject([{ content: expect.stringContaining('大家都看得到') }])
  const [said, number] = ['悄悄话', String(info.uniqueNumber)]
  // Neither the private words nor the photo's number may be found on the server. The third search
  // is the control: it finds the shared text, so the search itself works.
  expect([server.holds(said), server.holds(number), server.holds('大家都看得到')]).toEqual([false, false, true])

  await keepEntries('cloud')
  // Switching the calendar back and saving moves nothing by itself: all three entries still count
  // as private until SyncData runs.
  await written.save()
  await uploadDue()
  expect(server.holds(said)).toBe(false)
  expect(await countPrivateEntries(calendar.uuid)).toBe(3)
  await compute(new SyncData(calendar.uuid))
  expect(await countPrivateEntries(calendar.uuid)).toBe(0)
  await uploadDue()
  const now = await Promise.all([written, spoken, shared].map(atServer))
  expect(now.flat().map(({ content }) => content)).toEqual([written, spoken, shared].map(({ dataString }) => dataString))
  expect(await uploadNow(info)).toBe(true)
})

test('a private record moves to the cloud with its photos', async () => {
  await keepEntries('local')
  const info = await photo({ storageMode: 'local' })
  const record = await publishPhoto(info)
  await uploadDue()
  // An upload pass has run and the server has no row, so the record really was private before it
  // is moved.
  expect(await atServer(record)).toEqual([])
  await moveToCloud(record)
  await isAnswered(record)
  await keepEntries('cloud')
  expect((await fetch(record.voiceRecordContext.images[0]!)).status).toBe(200)
})

test('values and themes of earlier words go where nobody reads the new ones; what was seen in photos stays', async () => {
  // `seen` carries an image_scan card, `read` a value taken from the text. New words make the
  // second out of date but say nothing about the photo, so only `seen` is left afterwards.
  const seen = { text: '', shared_value_map: {}, card: { shared_value: [{ card_type: 'image_scan', document: '正常' }] } }
  const read = { text: '', card: null, shared_value_map: { 体重: { name: '体重', val_type: 'num', val: 64, unit: 'kg' } } }
  const record = DbMenstruation.of({ formName: 'voice_record', storageMode: 'local', keywords: ['家', '体重'] })
  record.setAttr('sharedQuantity', [read, seen])
  const [park, health] = ['公园', '身体'].map((name, index) =>
    DbTags.of({ name, uuid: 31 + index, calendarUuid: calendar.uuid, tagType: ['fixed'] }),
  ) as [DbTags, DbTags]
  await Promise.all([park.save(), health.save()])
  record.calendarUuid = calendar.uuid
  record.setThemesForTag([park, health])
  // Notes which findings came from the old text. 体重 is dropped from the keywords while 家, which
  // isn't listed, stays. Theme 31 was filed for 公园, which the new text still contains, so it
  // stays; theme 32 was filed for 体重, which is gone, so it goes too.
  record.setAttr('found', { keywords: ['体重'], filed: { 31: '公园', 32: '体重' } })
  writeText(record, '去了公园')
  expect([record.keywords, record.theme, record.themeUuids]).toEqual([['家'], ['公园'], ['31']])
  expect(record.attrMap.sharedQuantity).toEqual([seen])
})

test('whoever else uses this phone moves no private record to the cloud', async () => {
  // The user number 99 isn't the one logged in, so moveToCloud has to leave the record's mode at
  // 'local'.
  const record = DbMenstruation.of({ userId: 99, calendarUuid: calendar.uuid, formName: 'voice_record', storageMode: 'local' })
  await record.save({ isSync: false })
  await moveToCloud(record)
  expect(record.storageMode).toBe('local')
})

test('what is written in private while photos of the same record are still going up is told to nobody', async () => {
  // The original method is taken out before the spy replaces it, so the replacement can call it
  // with its own `this` once the upload is let go.
  const [isWritten, { uploadFileInfo }] = [Promise.withResolvers<void>(), UploadProvider.instance]
  const upload = vi.spyOn(UploadProvider.instance, 'uploadFileInfo').mockImplementation(async function (this: UploadProvider, ...given) {
    await isWritten.promise
    return uploadFileInfo.apply(this, given)
  })
  const send = vi.spyOn(WebSocketController.businessInstance, 'send')
  const record = await publishPhoto(await photo())
  // The record must be waiting for its photo before the mode changes; otherwise the private text
  // would be written before there was anything to hold up.
  await vi.waitFor(() => expect(upload).toHaveBeenCalled())
  await keepEntries('local')
  writeText(record, '谁也不知道')
  await record.editorSave()
  isWritten.resolve()
  await vi.waitFor(() => expect(record).toMatchObject({ uploadProgress: undefined, isRequesting: false }))
  // Looks through everything sent over the socket since the spy was set, so the private words
  // would be found in whatever message carried them.
  expect(JSON.stringify(send.mock.calls)).not.toContain('谁也不知道')
  await keepEntries('cloud')
  vi.restoreAllMocks()
})

test('a record goes without a photo that is gone, and says so', async () => {
  const info = await photo()
  // The local copy disappears before the record is published, so the upload can't succeed. The
  // record reports the failure, yet its row still reaches the server once.
  await files.remove(info.getLocalPath())
  const record = await publishPhoto(info)
  await vi.waitFor(() =>
    expect(record).toMatchObject({ isError: true, error: '文件上传失败', isRequesting: false }),
  )
  await uploadDue()
  expect(await atServer(record)).toHaveLength(1)
})

test('a record whose photo the server can\'t take now isn\'t offered again at once', async () => {
  const upload = vi.spyOn(UploadProvider.instance, 'uploadFileInfo').mockRejectedValue(new Error('busy'))
  const record = await publishPhoto(await photo())
  // Five passes with a server that keeps refusing must lead to one attempt. An immediate retry in
  // each pass would raise the count and repeat a failing upload without pause.
  for (let pass = 0; pass < 5; pass++) {
    await vi.waitFor(() => expect(record.isPermanentSync).toBe(false))
    await uploadDue()
  }
  expect(upload).toHaveBeenCalledOnce()
  upload.mockRestore()
})

test('a calendar that the server has lost comes back to it with the next change of what lies in it', async () => {
  // The copy is taken before the calendar exists, so calling setBack later makes the server forget
  // both the calendar and its entry, while this phone still takes them for synced.
  const setBack = await server.copy()
  const baby = DbAppsCalendar.of({ roleName: '小满' })
  await dbCreateAppCalendar(baby)
  const entry = DbMenstruation.of({ userId: baby.userId, calendarUuid: baby.uuid, formName: 'growth' })
  await entry.save()
  await uploadDue()
  expect(entry.isSync).toBe(true)
  await setBack()
  const { calendar: next } = await other.call('/calendar/create', { calendar: '{"uuid":4711,"role_name":"大满"}', apps_user: '{}' })
  // The new calendar gets the number that the lost one had. Number alone would therefore confuse
  // the two; after the login both must be known under their own uuid and name.
  expect(next.id).toBe(baby.remoteId)
  await logIn()
  expect([4711, baby.uuid].map((uuid) => getCalendar(uuid)?.roleName)).toEqual(['大满', '小满'])

  // Changing the entry is what brings its calendar back: the server has to have the calendar again
  // before it can take what lies in it.
  await Object.assign(entry, { locationName: '西湖' }).save()
  await uploadDue()
  await uploadDue()
  await uploadRefused()
  expect(await atServer(entry)).toMatchObject([{ location_name: '西湖' }])
})

test('a server that is set back to an earlier copy of its data gets back what it has lost, and mixes up nothing', async () => {
  const setBack = await server.copy()
  const lost = [await publish('早上的事'), await publish('晚上的事'), await publish('夜里的事')] as const
  await Promise.all(lost.map(isAnswered))
  await downloadChanges()
  await setBack()

  // Kept as plain numbers now, because the records may be given new ones once they return.
  const ids = lost.map(({ remoteId }) => remoteId)
  const fresh = [5, 6].map((uuid) => ({ ...lost[0].toJson(), id: null, uuid, content: `{"of":${uuid}}` }))
  const { DbMenstruation: rows } = await other.upload({ DbMenstruation: fresh })
  const own = DbMenstruation.of({ userId: calendar.userId, calendarUuid: calendar.uuid, formName: 'growth' })
  await own.save()
  await uploadDue()
  // All three numbers are taken again, in order. If the lost records had 11, 12 and 13, the rows
  // from the other device get 11 and 12, and the growth record gets 13.
  expect([...rows!.map(({ id }) => id), own.remoteId]).toEqual(ids)
  // Only the first lost record is changed, but all three have to come back.
  lost[0].locationName = '西湖'
  await lost[0].save()
  await uploadDue()
  await downloadChanges()
  await uploadDue()
  const expected = [...fresh, ...[own, ...lost].map((record) => ({ uuid: record.uuid, content: record.dataString }))]
  for (const { uuid, content } of expected) {
    // Checked by uuid on both sides: each of the six records exists once, with its own text, so no
    // record has taken over the content of another that shares its old number.
    expect(await dbMenstruations.where({ uuid }).values('dataString')).toEqual([content])
    expect((await other.download('DbMenstruation')).filter((row) => row.uuid === uuid)).toMatchObject([{ content }])
  }
  expect(lost.map(({ say }) => say)).toEqual(['早上的事', '晚上的事', '夜里的事'])
})

test('a photo and its record come back to a server that was set back, though nobody touches them', async () => {
  const upgrade = new DataUpgrade()
  const edited = await publish('昨天的事')
  await isAnswered(edited)
  // The copy already holds the first record but not its later place, and neither the photo nor its
  // record. The set-back therefore loses one edit and two whole entries.
  const setBack = await server.copy()
  await isConnected()
  const info = await photo()
  const record = await publishPhoto(info)
  await isAnswered(record)
  await Object.assign(edited, { locationName: '西湖' }).save()
  await uploadDue()
  // Checks once while server and phone agree, so that the checks after the set-back have an
  // earlier state to differ from.
  await upgrade.check()
  await setBack()
  await isConnected()
  const shown = () => fetch(toNetworkAddress(info.getNetworkUri()))
  expect((await shown()).status).toBe(404)

  await vi.waitFor(async () => {
    await upgrade.check()
    // The photo losing its synced mark shows that the loss was noticed without anyone touching it.
    // The longer limit replaces the default wait of one second.
    expect(info.isSync).toBe(false)
  }, 10_000)
  expect(await uploadFile(info)).toBe(true)
  await uploadDue()
  expect((await shown()).status).toBe(200)
  expect(await atServer(record)).toMatchObject([{ content: record.dataString, is_delete: false }])
  expect(await atServer(edited)).toMatchObject([{ location_name: '西湖' }])
})

test('two talks with the assistant that have had the same number stay apart', async () => {
  // The question is asked from the other client, and the download then brings the talk to this
  // phone, where its session is looked up by the server's number.
  const ask = async (chat_message: string) => {
    const answers = await other.call(paths.chatCreateSession, { chat_message, chat_session_id: 'null' })
    await downloadChanges()
    return (await getChatSession(answers[0].chat_session_id))!
  }
  const setBack = await server.copy()
  await isConnected()
  const lost = await ask('早饭吃什么')
  // The plain number is kept because the lost talk is expected to get another one further down.
  const number = lost.remoteId
  await setBack()
  await isConnected()
  const fresh = await ask('晚上吃什么')
  expect(fresh.remoteId).toBe(number)
  await vi.waitFor(async () => {
    await uploadDue()
    const questions = (await other.download('DbChatLogs')).filter(({ role }) => role === 'user')
    // Each question has to belong to its own session. If the shared number were trusted, both
    // would end up in the newer talk.
    expect(questions).toMatchObject([
      { chat_session_id: fresh.remoteId, context: '晚上吃什么' },
      { chat_session_id: lost.remoteId, context: '早饭吃什么' },
    ])
  }, 10_000)
  expect(lost.remoteId).not.toBe(fresh.remoteId)
})
