/*
 * Tests uploads and the fetching of file records against a real server process of the project,
 * with a second client as the other phone. The setup logs in once, and all tests share that
 * session, the local store, the calendar and the list of sent requests. Tests that look at the
 * requests therefore empty the list first, and those that cut the network restore it themselves.
 */
import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import { DbAppsCalendar } from '#app/data/calendar/db-apps-calendar.ts'
import { DbCalendarUserIndex } from '#app/data/calendar/db-calendar-user-index.ts'
import { linkThumbnail } from '#app/data/file/companions.ts'
import { DbFileInfo, dbFileInfos } from '#app/data/file/db-file-info.ts'
import { toNetworkAddress } from '#app/data/file/file-reference.ts'
import { loadFile } from '#app/data/file/local-copy.ts'
import { DbUser } from '#app/data/user/db-user.ts'
import { cacheSet } from '#app/store/db-cache.ts'
import { openLocalStore } from '#app/store/local-store.ts'
import { paths } from '#protocol/names.ts'
import { runServer } from '#server/testing/running.ts'
import { setHttpTransport, type HttpRequest } from '../http/transport.ts'
import { UserProvider } from '../http/user-provider.ts'
import { openSession } from '../session/open-session.ts'
import { UserSession } from '../session/user-session.ts'
import { syncPhotos } from './fetch-file-rows.ts'
import { uploadFile } from './upload-file.ts'
import { uploadNow } from './upload-now.ts'
import { UploadQueue } from './upload-queue.ts'

const phone = '13800000001'
let server: Awaited<ReturnType<typeof runServer>>
let other: Awaited<ReturnType<Awaited<ReturnType<typeof runServer>>['phone']>>
const sent: HttpRequest[] = []
/** Requests of these addresses find no server. */
let cut: (request: HttpRequest) => boolean = () => false

beforeAll(async () => {
  server = await runServer()
  // Node has no `location`, so the server's address stands in for that of a page.
  vi.stubGlobal('location', new URL(server.address))
  setHttpTransport({
    async send(request, signal) {
      // Noted before the cut, so attempts that find no server are in the list too.
      sent.push(request)
      if (cut(request)) throw new Error('offline')
      const { url, method = 'POST', headers, body } = request
      const reply = await fetch(url, { method, headers, body, signal })
      const { status, statusText } = reply
      return { status, statusText, header: (name) => reply.headers.get(name), text: await reply.text() }
    },
  })
  await openLocalStore()
  await openSession()
  other = await server.phone(phone)
  await UserProvider.instance.sendPhoneSms(phone)
  // The server prints the message it would send; the code is the last four characters of the
  // newest line for this number.
  const code = server.lines.findLast((line) => line.startsWith(`sms ${phone}`))!.slice(-4)
  const reply = await UserProvider.instance.loginForPhone(phone, code)
  const { session_id } = (await reply.responseMessage()) as { session_id: string }
  await UserSession.instance.login(session_id, await reply.shouldBind(DbUser, 'app_user_info'))
  // `syncPhotos` asks only for calendars that have such a row.
  await DbCalendarUserIndex.of({ calendarId: other.calendar.id }).save({ isSync: false })
})
afterAll(() => server.close())

async function take(size: number, name = 'a.jpg', values: Partial<DbFileInfo> = {}) {
  const info = new DbFileInfo('record', { calendarId: other.calendar.id, ...values })
  await loadFile(info, new File([new Uint8Array(size).fill(7)], name))
  await info.save()
  return info
}

const sizeAtServer = async (info: DbFileInfo) =>
  (await (await fetch(toNetworkAddress(info.getNetworkUri()))).arrayBuffer()).byteLength
/**
 * Gives the byte position at which each sent slice starts, in the order of sending.
 */
const slicesSent = () =>
  sent.filter(({ url }) => url.includes(paths.uploadChunk)).map(({ headers }) => Number(headers!['upload-position']))

test('a photo taken offline waits, arrives once, and the other phone gets its record', async () => {
  cut = () => true
  const info = await take(900, 'a.jpg', { isPermanentSync: true })
  expect(await uploadNow(info)).toBe(false)
  expect(info).toMatchObject({ isSync: false, isPermanentSync: false, isUploadError: false })
  cut = () => false
  // Clears the time the record is postponed to, so that the queue needn't wait for it.
  info.syncAt = undefined
  await info.save()
  const queue = new UploadQueue(() => true)
  await vi.waitFor(() => expect(info.isSync).toBe(true))
  queue.close()
  // A file that has already arrived counts as a success.
  expect(await uploadFile(info)).toBe(true)

  // An empty time asks for the calendar's records from the beginning.
  const asked = { last_update_time: JSON.stringify({ [info.calendarId]: '' }) }
  const { DbFileInfo: found } = await other.client.call(paths.syncPhoto, asked)
  // The list must have exactly this one entry, so a second record from the repeated attempts would
  // fail here.
  expect(found).toMatchObject([{ id: info.remoteId, uuid: info.uuid, updated_at: info.updatedAt }])
  expect(await sizeAtServer(info)).toBe(900)
})

test.each(['local', 'smart'] as const)('a file of the mode "%s" stays here, whoever asks', async (storageMode) => {
  const info = await take(9, 'a.jpg', { storageMode })
  sent.length = 0
  const queue = new UploadQueue(() => true)
  // Both answer true although nothing is sent: there is nothing left to do for such a file, and
  // `isSync` stays false.
  expect([await uploadNow(info), await uploadFile(info)]).toEqual([true, true])
  queue.close()
  expect([sent, info.isSync]).toEqual([[], false])
})

test('a cut upload goes on behind the last slice', async () => {
  const info = await take(2.5 * 1024 * 1024)
  // Only the slice that starts at 2 MiB fails. The 2097152 bytes before it stay counted in
  // `sentBytes`, and the last half MiB is all that the second attempt sends.
  cut = ({ headers }) => headers?.['upload-position'] === '2097152'
  expect(await uploadFile(info)).toBe(false)
  expect(info.sentBytes).toBe(2097152)
  cut = () => false
  sent.length = 0
  const heard: number[] = []
  expect(await uploadFile(info, (progress) => heard.push(progress))).toBe(true)
  expect(slicesSent()).toEqual([2097152])
  expect(heard.at(-1)).toBe(1)
  expect(await sizeAtServer(info)).toBe(2.5 * 1024 * 1024)
})

test('a film whose last answer was lost is not sent again', async () => {
  const info = await take(1.5 * 1024 * 1024)
  // The slices have gone through by then; only the answer to the closing request is dropped, so
  // the phone can't know that the file is complete.
  server.controls.next(paths.uploadFileInfo, 'lost')
  expect(await uploadFile(info)).toBe(false)
  sent.length = 0
  expect(await uploadFile(info)).toBe(true)
  expect(slicesSent()).toEqual([])
})

test('a film waits while a network that wants a log-in first answers in place of the server', async () => {
  const info = await take(1.5 * 1024 * 1024)
  // Replaces one reply only. It is a successful response whose body is a page and not the server's
  // JSON, which must count as a missing connection and not as a refusal.
  vi.spyOn(globalThis, 'fetch').mockResolvedValueOnce(new Response('<h1>Wi-Fi</h1>'))
  expect([await uploadFile(info), info.isUploadError]).toEqual([false, false])
})

test('slices that the server has lost are sent anew', async () => {
  // The record claims that the first MiB is sent, but this server never got it. The first attempt
  // finds that out and fails without an error mark, and the second succeeds.
  const info = await take(1.5 * 1024 * 1024, 'a.jpg', { sentBytes: 1024 * 1024 })
  expect(await uploadFile(info)).toBe(false)
  expect(info.isUploadError).toBe(false)
  expect(await uploadFile(info)).toBe(true)
})

test('a photo taken before the server was set back goes to its calendar, which has another number now', async () => {
  // The calendar's `uuid` stays the same while its number at the server changes, so the upload can
  // replace the outdated 99 by way of `calendarUuid`.
  await DbAppsCalendar.of({ uuid: 5, remoteId: other.calendar.id }).save({ isSync: false })
  const info = await take(9, 'a.jpg', { calendarUuid: 5, calendarId: 99 })
  expect(await uploadFile(info)).toBe(true)
  expect(info.calendarId).toBe(other.calendar.id)
})

test('a refusal says why, a lost file too; at a later connection the file is offered again', async () => {
  const stranger = await take(9, 'a.jpg', { calendarId: 99 })
  // This record never had a file loaded, so its upload fails for want of local content.
  const lost = new DbFileInfo('record', { fileExt: '../x' })
  await lost.save()
  expect([await uploadFile(stranger), await uploadFile(lost)]).toEqual([false, false])
  // A refusal is marked on the record with the server's reason, unlike a lost connection, which
  // leaves `isUploadError` false.
  expect(stranger).toMatchObject({ isPermanentSync: true, isUploadError: true, error: '你不是这个日历的成员' })
  expect(lost.error).toBe('本地文件不存在')
  // Puts right what the server refused; the error marks stay, and a new queue must offer the file
  // all the same.
  Object.assign(stranger, { calendarId: other.calendar.id, syncAt: undefined })
  await stranger.save({ isSync: false })
  const queue = new UploadQueue(() => true)
  await vi.waitFor(() => expect(stranger.isSync).toBe(true))
  queue.close()
})

test('what was postponed by a clock that has been put right since goes up', async () => {
  const queue = new UploadQueue(() => true)
  // The time lies far ahead, as if it had been set while the clock was wrong; the queue must not
  // wait for it.
  const info = await take(9, 'a.jpg', { syncAt: '2099-01-01 00:00:00.000000' })
  await vi.waitFor(() => expect(info.isSync).toBe(true))
  queue.close()
})

test('a film brings its thumbnail', async () => {
  const thumbnail = await take(5, 't.png', { sourceType: 'videoThumbnail' })
  const film = await take(9, 'f.mp4', { fileType: 'video' })
  linkThumbnail(film, thumbnail)
  await film.save()
  // Only the film is handed over, so the thumbnail can get its `isSync` from nowhere but this
  // call.
  expect(await uploadFile(film)).toBe(true)
  expect(thumbnail.isSync).toBe(true)
})

test('a file that the server has given up goes up again when a draft here shows it', async () => {
  const [needed, unneeded] = [await take(5), await take(6)]
  for (const info of [needed, unneeded]) {
    await uploadFile(info)
    const record = JSON.parse(JSON.stringify(info.toJson()))
    // The other phone sends the same record back as deleted, with a time later than this phone's,
    // so that its version wins when the rows are merged.
    await other.client.uploadFile({ ...record, updated_at: '2099-01-01 00:00:00.000000', is_delete: true }, new Uint8Array(1))
  }
  // The draft names only the first file by its network address, which is enough for it to count as
  // needed.
  await cacheSet('draft', { images: [needed.getNetworkUri()] })
  // Each call fetches one batch and answers how many are left, so the loop ends at 0.
  while (await syncPhotos());
  expect([needed.isDelete, unneeded.isDelete]).toEqual([false, true])
  // Five bytes show that the original content is back in place of the single byte sent with the
  // deletion.
  expect([await uploadFile(needed), await sizeAtServer(needed)]).toEqual([true, 5])
})

test("a phone gets the others' records, also those sent before its own upload", async () => {
  const record = { uuid: 5, user_id: other.userId, unique_number: 57, file_ext: 'jpg', calendar_id: other.calendar.id }
  // This record reaches the server before the phone's own upload. If that upload moved the time up
  // to which records are asked for, this one would be skipped.
  await other.client.uploadFile(record, new Uint8Array(3))
  await uploadFile(await take(4))
  while (await syncPhotos());
  expect(await dbFileInfos.where({ uuid: 5 }).first()).toMatchObject({ uniqueNumber: 57, isSync: true })
  expect(await syncPhotos()).toBe(0)
})
