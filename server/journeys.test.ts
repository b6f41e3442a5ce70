/*
 * Runs whole stories against a real server: a test client plays the phones, while raw TCP lines
 * and plain fetch calls send what no proper phone would. One server is started before the tests
 * and closed after them, so users, calendars and files of one test are still there for the next.
 * Tests stay apart by logging in with different phone numbers and by drawing uuids from one
 * counter. What the server takes in is checked twice: by the reply, and by what the same or
 * another phone can download or hear on its socket afterwards.
 */
import { generateKeyPairSync } from 'node:crypto'
import { once } from 'node:events'
import { readFile } from 'node:fs/promises'
import { connect } from 'node:net'
import { text } from 'node:stream/consumers'
import sharp from 'sharp'
import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import { toBase64url, toUtf8 } from '#protocol/bytes.ts'
import { encodeOpen } from '#protocol/cipher.ts'
import { writePrivateKey, writePublicKey } from '#protocol/keys.ts'
import { Command, writeBoostrapRequest } from '#protocol/messages.ts'
import { paths } from '#protocol/names.ts'
import { socketsOfUser } from './limits.ts'
import type { Client } from './testing/client.ts'
import { runServer } from './testing/running.ts'

// eslint-disable-next-line @typescript-eslint/no-explicit-any
type Json = Record<string, any>

let server: Awaited<ReturnType<typeof runServer>>
// The void drops the value of the assignment, so that the hook returns nothing: Vitest would take
// a returned function for a clean-up. Tests may read `server` only while they run, not while they
// are being declared.
beforeAll(async () => void (server = await runServer()))
afterAll(async () => {
  await server.close()
  // A line that does not begin with 'sms ' fails the suite here at the end, even if each test
  // passed. It is looked at after closing, so that lines added by the closing count too.
  expect(server.lines.filter((line) => !line.startsWith('sms '))).toEqual([])
})

/**
 * The counter goes up with each row, so the first uuid is 1001. Sending a row again therefore
 * means keeping the object: a second call of `entry` makes a different row. `local_id` is 7 in all
 * of them, and the calendar is named by its uuid alone, with `calendar_id` 0. `second` has to be
 * one digit: 5 gives 08:09:15, but 10 would give 08:09:110.
 */
let lastUuid = 1000
const entry = (calendar: Json, say: string, second = 0) => ({
  uuid: ++lastUuid,
  local_id: 7,
  updated_at: `2024-03-05 08:09:1${second}.000000`,
  is_delete: false,
  calendar_id: 0,
  calendar_uuid: calendar.uuid,
  user_id: 0,
  form_name: 'voice_record',
  content: JSON.stringify({ voice_record: { say } }),
  attribute: '{}',
})

/**
 * Sorted by character codes, so that the order in which rows arrive doesn't matter. Expected lists
 * must be in the same order: 午饭 comes before 早饭.
 */
const textsOf = (rows: Json[]) => rows.map(({ content }) => JSON.parse(content).voice_record.say).sort()

test('a phone introduces itself, logs in, and the server still knows it after a restart', async () => {
  const { client, userId, calendar } = await server.phone('13800000001')
  expect(calendar).toMatchObject({ style: 'privateCalendar', is_can_delete: false, user_id: userId })
  await server.restart()
  expect(JSON.parse((await client.bootstrap())!)).toMatchObject({ user_id: userId })
  // An unknown session is answered in two ways: the greeting returns 'expired', while any other
  // call, here a sync, throws.
  client.sessionId = 'stolen'
  expect(await client.bootstrap()).toBe('expired')
  await expect(client.call('/sync', { data: '[]' })).rejects.toThrow('登录已过期')
})

test('a call that is overheard and sent again counts once, and a log-out ends the session', async () => {
  const { client, calendar } = await server.phone('13800000008')
  // The spy lets each request through and only notes its arguments. `lastCall` is the newest
  // request, so it has to be read before the client sends another.
  const sent = vi.spyOn(globalThis, 'fetch')
  const { DbTags } = await client.upload({ DbTags: [{ ...entry(calendar, ''), name: '早' }] })
  // The very same form goes out a second time. It must be refused with 409, and the download must
  // still show one tag with the id from the first reply.
  const again = await fetch(...sent.mock.lastCall!)
  expect([again.status, await client.download('DbTags')]).toEqual([409, [expect.objectContaining({ id: DbTags![0]!.id })]])

  await client.bootstrap()
  const [address, { body }] = sent.mock.lastCall as [string, { body: FormData }]
  // This is the form that was already sent, now without its session. Nobody may be logged out by
  // it, whereas the client's own fresh greeting without a session, a few lines below, does end the
  // old one.
  body.delete('session_id')
  await fetch(address, { method: 'POST', body })
  expect(await client.bootstrap(), 'whoever overhears a greeting logs nobody out').toContain('user_id')
  const { sessionId } = client
  client.sessionId = undefined
  await client.bootstrap()
  client.sessionId = sessionId
  expect(await client.bootstrap()).toBe('expired')
  sent.mockRestore()
})

test('a phone learns at its next greeting that its user has closed his account elsewhere', async () => {
  // Both log in with one number, so they are two devices of one user. After the account is closed
  // on the first, the second hears 'expired' together with the user's id, not the bare 'expired'
  // of an unknown session.
  const [phone, tablet] = [await server.phone('13800000009'), await server.phone('13800000009')]
  await phone.client.call('/delete_account', { user_id: String(phone.userId) })
  expect(await tablet.client.bootstrap()).toBe(`expired ${phone.userId}`)
})

/**
 * The handshake is written by hand, so that a path such as // reaches the server exactly as it
 * stands.
 */
const upgrade = (path: string) =>
  `GET ${path} HTTP/1.1\r\nHost: x\r\nConnection: Upgrade\r\nUpgrade: websocket\r\nSec-WebSocket-Version: 13\r\n` +
  'Sec-WebSocket-Key: AAAAAAAAAAAAAAAAAAAAAA==\r\n\r\n'

test.each([
  ['an address without a name', 'GET // HTTP/1.1\r\nHost: x\r\n\r\n'],
  ['an address that can’t be decoded', 'GET /upload/%E0%A4%A.jpg HTTP/1.1\r\nHost: x\r\n\r\n'],
  ['a socket of nobody', upgrade('/api/v1/ws')],
  ['a socket to nowhere', upgrade('//')],
  ['half a form', 'POST /api/v1/sync HTTP/1.1\r\nHost: x\r\nContent-Length: 900\r\n\r\nhalf'],
])('%s and a broken line cost the server nothing', async (_, text) => {
  const line = connect(Number(new URL(server.address).port), 'localhost')
  // The line is about to be reset, and an 'error' event without a listener would end the test run.
  line.on('error', () => {})
  // Waits until the text is handed over, then resets the line instead of closing it politely. The
  // half form announces 900 bytes and brings four, so the server is still reading when the line
  // breaks. A fresh request on another connection then shows that it still answers.
  await new Promise<void>((done) => line.write(text, () => done()))
  line.resetAndDestroy()
  expect((await fetch(`${server.address}/api/v1/headface`)).status).toBe(200)
})

test('whoever has the last byte of an answer may ask again before that is ended', async () => {
  const line = connect(Number(new URL(server.address).port), 'localhost')
  // Both questions go out in one write, before any answer. The second one asks for the line to be
  // closed; without that, `text` would wait for an end that comes later or not at all.
  line.write('GET /api/v1/headface HTTP/1.1\r\nHost: x\r\n\r\nGET /api/v1/headface HTTP/1.1\r\nHost: x\r\nConnection: close\r\n\r\n')
  expect((await text(line)).match(/HTTP\/1.1 200/g)).toHaveLength(2)
})

test('whoever asks again before he has his answer is cut off: his questions would fill the memory', async () => {
  const line = connect(Number(new URL(server.address).port), 'localhost')
  // One question more than in the test before. Not even the first gets an answer: the line ends
  // with nothing on it.
  line.write('GET /api/v1/headface HTTP/1.1\r\nHost: x\r\n\r\n'.repeat(3))
  expect(await text(line)).toBe('')
})

test('a line on which somebody goes on sending after his answer is closed', async () => {
  const line = connect(Number(new URL(server.address).port), 'localhost')
  // The body has one chunk of one byte and no closing chunk, so this request never ends by itself.
  // `text` returns only because the server closes the line after its 404.
  line.write('POST / HTTP/1.1\r\nHost: x\r\nTransfer-Encoding: chunked\r\n\r\n1\r\na\r\n')
  expect(await text(line)).toContain('404')
})

test('of very many sockets of one user the oldest is closed, whatever phone it is on', async () => {
  const clients: Client[] = []
  for (let phone = 0; phone < 4; phone++) clients.push((await server.phone('13800000014')).client)
  const { webSocket } = await clients[0]!.connect()
  // Listens before the other sockets are opened, since the event could otherwise pass unheard.
  const closed = once(webSocket, 'close')
  // With the first socket these make 31, one more than `socketsOfUser` allows. Spread over four
  // phones, the first phone has nine of them (the first socket and eight of the thirty), which
  // stays below the ten of `socketsOfDevice`. So it is the user's limit that closes the oldest.
  const others = await Promise.all(Array.from({ length: socketsOfUser }, (_, index) => clients[index % 4]!.connect()))
  await closed
  for (const socket of others) socket.close()
})

test('a stranger may send little, whatever he claims', async () => {
  const body = new FormData()
  for (const [name, value] of Object.entries({ device_id: 'x', session_id: 'x', data: 'x'.repeat(1e6) })) body.set(name, value)
  // A million letters are far above the 16 kilobytes of a stranger, though well within what a
  // member may send. The session 'x' belongs to nobody, so the connection is cut and fetch throws;
  // a refusal with a reply would not throw.
  await expect(fetch(`${server.address}/api/v1/sync`, { method: 'POST', body })).rejects.toThrow('fetch failed')
})

test('a phone whose key would make each answer take long is refused', async () => {
  // The exponent is 2147483647, all 31 bits of which are ones. Each use of the public key then
  // takes about thirty squarings and thirty multiplications, against sixteen and one for the usual
  // 65537.
  const key = generateKeyPairSync('rsa', { modulusLength: 2048, publicExponent: 2 ** 31 - 1 }).privateKey.export({ format: 'jwk' })
  const uuid = 'slow'
  const body = new FormData()
  const sealed = await encodeOpen(writeBoostrapRequest(uuid, '1', [Command.SERVER_PUBLIC_KEY]), writePrivateKey(key))
  const fields = { device_id: uuid, user_public_key: toBase64url(toUtf8(writePublicKey(key))), disable_rsa: 'true', ...sealed }
  for (const [name, value] of Object.entries(fields)) body.set(name, value)
  const reply = await fetch(`${server.address}/api/v1${paths.boostrap}`, { method: 'POST', body })
  expect(await reply.json()).toMatchObject({ code: -1, message: '无法识别的请求' })
})

test('of many long records those are refused that are too long or have too many columns, and no others', async () => {
  const { client, calendar } = await server.phone('13800000013')
  const columns = Object.fromEntries(Array.from({ length: 1000 }, (_, index) => [`a${index}`, 1]))
  // Rows may have 1,000,000 characters and 500 columns. The first and last stay below both; the
  // second reaches the limit with its text alone and passes it with its other fields; the third is
  // short but has over 1000 columns. The good row at the end shows that refused ones don't stop
  // the batch.
  const rows = [
    { ...entry(calendar, '早'.repeat(100_000)), local_id: 1 },
    { ...entry(calendar, '长'.repeat(1_000_000)), local_id: 2 },
    { ...entry(calendar, '午饭'), ...columns, local_id: 3 },
    { ...entry(calendar, '晚'.repeat(100_000)), local_id: 4 },
  ]
  const { DbMenstruation } = await client.upload({ DbMenstruation: rows })
  expect(DbMenstruation!.map(({ local_id, error }) => [local_id, error])).toEqual([
    [1, null],
    [2, '内容过长'],
    [3, '内容过长'],
    [4, null],
  ])
})

test('a batch whose reply is lost is sent again without doubling a row', async () => {
  const { client, calendar } = await server.phone('13800000002')
  const rows = { DbMenstruation: [entry(calendar, '早饭'), entry(calendar, '午饭')] }
  // The next sync loses its reply, so the client can't tell whether its rows were stored. It sends
  // the same objects with the same uuids again, and each text must be there once.
  server.controls.next('/sync', 'lost')
  await expect(client.upload(rows)).rejects.toThrow('fetch failed')
  const { DbMenstruation } = await client.upload(rows)
  expect(DbMenstruation![0]).toMatchObject({ local_id: 7, calendar_id: calendar.id, error: null })
  expect(textsOf(await client.download('DbMenstruation'))).toEqual(['午饭', '早饭'])
})

test('whoever joins a calendar gets its past, then both hear each other; strangers get nothing', async () => {
  const [mother, father, stranger] = [
    await server.phone('13800000003'),
    await server.phone('13800000004'),
    await server.phone('13800000005'),
  ]
  const family = {
    uuid: ++lastUuid,
    updated_at: '2024-03-05 08:00:00.000000',
    is_delete: false,
    style: 'childrenCalendar',
    invite_code: '0421',
    created_at: '2024-03-05 08:00:00.000000',
  }
  const create = (calendar: Json) =>
    mother.client.call('/calendar/create', { calendar: JSON.stringify(calendar), apps_user: '{}' })
  const { calendar } = await create(family)
  expect(calendar.invite_code, 'four digits are soon guessed').toMatch(/^\d{8}$/)
  // Sent again with uuid 0, a role name and another code: the calendar keeps its id and its long
  // code, and takes over the role name.
  const again = await create({ ...family, uuid: 0, role_name: '小满', invite_code: '9999' })
  expect(again.calendar).toMatchObject({ id: calendar.id, role_name: '小满', invite_code: calendar.invite_code })
  await mother.client.upload({ DbMenstruation: [entry(calendar, '会走路了')] })

  // An invitation is the calendar's id, a dash and the code. The four digits that the phone made
  // up no longer open it.
  await expect(father.client.call('/calender/join', { invite_code: `${calendar.id}-0421` })).rejects.toThrow(
    '邀请码错误',
  )
  const membership = await father.client.call('/calender/join', { invite_code: `${calendar.id}-${calendar.invite_code}` })
  expect(membership).toMatchObject({
    user_id: father.userId,
    calendar_uuid: calendar.uuid,
    calendar_id: calendar.id,
  })
  expect(textsOf(await father.client.download('DbMenstruation'))).toEqual(['会走路了'])
  const members = (await father.client.download('DbCalendarUserIndex')).filter(
    ({ calendar_id }) => calendar_id === calendar.id,
  )
  expect(members.map(({ user_id }) => user_id).sort()).toEqual([mother.userId, father.userId].sort())

  const socket = await mother.client.connect()
  await father.client.upload({ DbMenstruation: [entry(calendar, '会叫爸爸了')] })
  const { data } = await socket.next(({ response }) => response === 'SyncContextResponse')
  expect(textsOf(data.data.DbMenstruation)).toEqual(['会叫爸爸了'])

  await father.client.call('/changeprofile', { avatar: '', user_name: '小满的爸爸' })
  await socket.next(({ data }) => data.data?.DbUser?.[0].user_name === '小满的爸爸')
  const own = await father.client.connect()
  const attribute = { city: '杭州', dateOfBirth: '1990-01-01 00:00:00.000000' }
  await own.send('ReqChangeModel', { schema: 'DbUser', data: '{}', attribute })
  // The others get the city but not the date of birth, which was sent along with it.
  await socket.next(({ data }) => data.data?.DbUser?.[0].attribute === '{"city":"杭州"}')
  own.close()

  // The calendar's real id is filled in, so the row is refused for want of membership and not
  // because its calendar can't be found.
  const intruding = { ...entry(calendar, '打扰了'), calendar_id: calendar.id }
  const { DbMenstruation } = await stranger.client.upload({ DbMenstruation: [intruding] })
  expect(DbMenstruation![0]!.error).toBe('你不是这个日历的成员')
  expect(await stranger.client.download('DbMenstruation')).toEqual([])
  socket.close()
})

test('a large file arrives in slices, and its record reaches the other members', async () => {
  const { client, userId, calendar } = await server.phone('13800000006')
  // 251 does not divide a megabyte, so the pattern stands differently at the start of each slice,
  // and slices in a wrong order would show.
  const file = new Uint8Array(2.5 * 1024 * 1024).map((_, index) => index % 251)
  const record = {
    uuid: ++lastUuid,
    user_id: userId,
    unique_number: 57,
    calendar_id: calendar.id,
    updated_at: '2024-03-05 08:09:10.000000',
    file_ext: 'mp4',
    file_size: file.length,
    device_id: client.deviceId,
    attr: '{}',
  }
  const { id } = await client.uploadFile(record, file)
  // The same calendar is asked for twice, once with a leading zero; its file must still be listed
  // once.
  const asked = { last_update_time: JSON.stringify({ [calendar.id]: '', [`0${calendar.id}`]: '' }) }
  const { DbFileInfo, total } = await client.call('/sync_photo', asked)
  expect(DbFileInfo).toMatchObject([{ id, unique_number: 57 }])
  expect(total[calendar.id]).toBe(0)

  const address = `${server.address}/upload/record/MjAyNC0wMw==/${userId}-57.mp4?d=1`
  expect(Buffer.compare(await (await fetch(address)).bytes(), file)).toBe(0)
  // Ten bytes across the border of the first megabyte at 1048576: six before it and four after.
  // Range counts its last byte in, `slice` does not, hence 1048580.
  const part = await fetch(address, { headers: { Range: 'bytes=1048570-1048579' } })
  expect([part.status, await part.bytes()]).toEqual([206, file.slice(1048570, 1048580)])
  await expect(client.uploadFile({ ...record, user_id: userId - 1 }, file)).rejects.toThrow('fetch failed')
})

test("an album's photo is found by its month, and a child's calendar has relations for its birthdays", async () => {
  const { client, userId } = await server.phone('13800000010')
  const made = await client.call('/calendar/create', {
    calendar: JSON.stringify({ uuid: ++lastUuid, style: 'childrenCalendar', attribute: '{}' }),
    apps_user: JSON.stringify({ uuid: ++lastUuid }),
  })
  const home = { calendar_uuid: made.calendar.uuid, tag_type: ['birthdayRecord'], attribute: '{}' }
  expect(await client.download('DbTags')).toMatchObject(['妈妈', '爸爸', '外婆'].map((name) => ({ ...home, name })))
  const taken = { create_date_time: '2024-03-05 08:09:10.000000', keywords: ['IMG_1.jpg'] }
  const file = { ...taken, uuid: ++lastUuid, user_id: userId, unique_number: 58, calendar_id: made.calendar.id }
  // The same file is sent as two kinds. As a 'photo' it gains its month as a keyword, taken from
  // `create_date_time` and without a leading zero; as a 'record' it doesn't.
  const send = async (source_type: string) => (await client.uploadFile({ ...file, source_type }, new Uint8Array(1))).keywords
  expect(await send('record')).toEqual(['IMG_1.jpg'])
  expect(await send('photo')).toEqual(['IMG_1.jpg', '2024年3月'])
})

test('a small picture is asked for: turned as it was seen, in its colours; what can’t be read comes as it is', async () => {
  const { client, userId } = await server.phone('13800000009')
  const send = async (unique_number: number, path: string | Buffer) => {
    const bytes = new Uint8Array(typeof path === 'string' ? await readFile(path) : path)
    const record = { uuid: 9000 + unique_number, user_id: userId, unique_number, file_size: bytes.length }
    await client.uploadFile(record, bytes)
    return bytes
  }
  const show = async (name: string) =>
    (await fetch(`${server.address}/upload/photo/x/${userId}-${name}?d=1&size=30x30`)).bytes()
  const describe = async (picture: Uint8Array) => {
    const { format, width, height, hasProfile } = await sharp(picture).metadata()
    return { format, width, height, hasProfile }
  }
  await send(1, 'app/platform/testing/beach.jpg')
  expect(await describe(await show('1.jpg'))).toEqual({ format: 'webp', width: 21, height: 32, hasProfile: false })
  // Takes the place of the beach picture, as number and uuid are the same. The ending in capitals
  // must work too, and asked for as 1.mov below, the file comes back untouched.
  const heic = await send(1, 'server/testing/photo.heic')
  expect(await describe(await show('1.HEIC'))).toEqual({ format: 'jpeg', width: 32, height: 24, hasProfile: true })
  const film = async (...looks: object[]) => {
    const frames = looks.map((look) => ({ create: { width: 60, height: 90, channels: 3 as const, background: 'red', ...look } }))
    const still = await Promise.all(frames.map((frame) => sharp(frame).png().toBuffer()))
    return sharp(still, { join: { animated: true } }).gif().toBuffer()
  }
  const noise = { type: 'gaussian', mean: 128, sigma: 30 }
  // Two noisy frames come back smaller and still moving, with both pages. The two plain frames of
  // number 4 are expected back byte for byte.
  await send(3, await film({ noise }, { noise }))
  expect(await sharp(await show('3.gif')).metadata()).toMatchObject({ format: 'webp', width: 21, pages: 2 })
  const plain = await send(4, await film({}, { background: 'blue' }))
  const text = await send(2, 'package.json')
  expect([await show('4.gif'), await show('2.jpg'), await show('1.mov')]).toEqual([plain, text, heic])
})

test('a published record is answered piece by piece, also over another link, and the answer stays with it', async () => {
  const { client, calendar } = await server.phone('13800000007')
  const socket = await client.connect()
  expect((await socket.ask('RequestCheckDataUpgrade', { isar_db_version: 0 })).data).toEqual({
    url: '',
    new_version: expect.any(Number),
  })

  const record = entry(calendar, '宝宝今天第一次去公园，笑得好开心 #成长')
  const { response, data } = await socket.ask('SayContextRequest', { DbMenstruation: record }, calendar.id)
  expect([response, data.uuid, data.local_id]).toEqual(['SayContextResponseMessage', record.uuid, 7])
  expect(data.message).toMatchObject({ MoodIndex: '9/10', Mood: ['开心'], isProgress: false })
  expect(data.message.Keywords).toContain('成长')

  const texts = socket.heard
    .filter((it) => it.response === 'EventReceiveProgress')
    .map((it) => it.data.text as string)
  expect([texts[0], texts.at(-1)]).toEqual(['R:', `D:${data.message.Context}`])
  // Between 'R:' and the final 'D:' with the whole text come its pieces, where 'T:' stands for an
  // empty line. `replace` changes the first one only, so a second 'T:' would fail here.
  expect(texts.slice(1, -1).join('').replace('T:', '\n\n')).toBe(data.message.Context)

  const [row] = await client.download('DbMenstruation')
  expect(JSON.parse(row!.attribute).GptAnalyzeResults).toEqual(data.message)
  // Times are compared as texts, which works because their parts have fixed widths and the largest
  // comes first.
  expect(row!.updated_at > record.updated_at).toBe(true)

  const next = entry(calendar, '宝宝睡着了')
  await socket.send('SayContextRequest', { DbMenstruation: next }, calendar.id)
  // Waits for the first word about this record, so that the server has surely begun before the
  // socket closes. The answer then arrives on a new connection with token 0, as nothing was asked
  // on that one.
  await socket.next((it) => it.data.uuid === next.uuid || it.data.calendar_uuid === next.uuid)
  socket.close()
  const other = await client.connect()
  const answer = await other.next((it) => it.response === 'SayContextResponseMessage')
  expect([answer.token, answer.data.uuid]).toEqual([0, next.uuid])
  other.close()
})
