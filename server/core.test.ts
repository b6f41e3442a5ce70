/*
 * Drives `Core` without a network: phones log in, send rows, files and requests, and the tests
 * check what they and others can read afterwards. `core`, `lines` and `passed` are shared and made
 * anew before each test, on an empty database in memory unless a test opens one in a folder.
 * `logIn` comes first, since the other helpers need the device and session that it returns. Codes
 * sent by SMS are read from the end of the log, so a code must be taken before anything else is
 * logged. What the server erases in the background is awaited with `vi.waitFor`.
 */
import { mkdtempSync, readdirSync, readFileSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { toUtf8 } from '#protocol/bytes.ts'
import { paths } from '#protocol/names.ts'
import { SpeechType } from '#protocol/speech.ts'
import * as passwords from './accounts/passwords.ts'
import { findOrMakeUser } from './accounts/users.ts'
import { type Asker, Core } from './core.ts'
import { followUnusedFiles } from './files/unused-files.ts'
import type { Message } from './socket/connection.ts'
import { realWorld } from './world.ts'

// eslint-disable-next-line @typescript-eslint/no-explicit-any
type Json = Record<string, any>

/**
 * Tests that need a database file close this core and put another in its place; `afterEach` then
 * closes whichever is current.
 */
let core: Core
let lines: string[]
/**
 * Milliseconds by which the server's clock is ahead. `now` reads it at each call, so setting it
 * moves the time of a core that is already running.
 */
let passed: number
const openCore = (database = ':memory:') =>
  new Core({ database, world: { ...realWorld, now: () => Date.now() + passed, log: (line) => void lines.push(line) } })
beforeEach(() => {
  lines = []
  passed = 0
  core = openCore()
})
afterEach(() => core.close())

/**
 * Gives the payload alone and drops the events; a refusal comes as a rejected promise.
 */
const ask = async (asker: Asker, path: string, params: Record<string, string> = {}) =>
  (await core.call(path, params, asker)).payload as Json

/**
 * A second phone of the same user needs a `uuid` of its own. The key follows from the uuid, so
 * logging in twice with the same one is the same device again.
 */
async function logIn(phone: string, uuid = phone) {
  const device = core.register(uuid, `key of ${uuid}`, '{"model":"平板"}')
  await ask({ device }, paths.sendSms, { phone })
  const reply = await ask({ device }, paths.smsLogin, { phone, sms_code: lines.at(-1)!.slice(-4) })
  const { session_id: sessionId, app_user_info, default_calendar } = reply
  return { device, sessionId, userId: app_user_info.user_id, calendar: default_calendar.calendar as Json }
}

/** `messages` are those after what each phone hears first. */
function connect(asker: Asker) {
  const messages: Message[] = []
  const socket = core.connect(asker, { send: (message) => void messages.push(message), close() {} })
  // `core.connect` has already pushed what it knows of people. The array is emptied rather than
  // replaced, because `send` goes on pushing into this very one.
  messages.length = 0
  return { socket, messages }
}

/**
 * Sends one row and returns it as the server answers it. A row that is turned down doesn't reject:
 * it comes back with `error` set.
 */
async function upload(asker: Asker, table: string, row: Json): Promise<Json> {
  const { items } = await ask(asker, paths.sync, { data: JSON.stringify([{ table, data: [row] }]) })
  return items[0].data[0]
}

/**
 * The null stands where a phone would give the last position it got. A table of which nothing
 * comes is left out of the answer, hence the empty array.
 */
async function download(asker: Asker, table: string): Promise<Json[]> {
  const { items } = await ask(asker, paths.syncIncremental, { param: JSON.stringify({ [table]: null }) })
  return items[0]?.data ?? []
}

/**
 * The stamp of 2099 makes the change newer than what the server holds, whose times are earlier.
 */
const later = (row: Json, changes: Json) => ({ ...row, ...changes, updated_at: '2099-01-01 00:00:00.000000' })
/**
 * A row as a phone has it before the server has numbered it: there is no `id`, and with
 * `calendar_id` 0 just the uuid tells the calendar.
 */
const tag = (uuid: number, name: string, calendar: Json) => ({
  uuid,
  name,
  is_delete: false,
  calendar_uuid: calendar.uuid,
  calendar_id: 0,
  user_id: 0,
  updated_at: '2024-01-01 00:00:00.000000',
})

test('a member changes what a calendar shows, but not whose it is, and reads nothing once removed', async () => {
  const [owner, member] = [await logIn('13800000001'), await logIn('13800000002')]
  const { calendar } = owner
  const membership = await ask(member, paths.calendarJoin, {
    invite_code: `${calendar.id}-${calendar.invite_code}`,
  })

  // One upload mixes a change that a member may make, the name, with four that he may not. The row
  // must not be turned down as a whole: the name is taken and the rest stays as it was.
  const theft = later(calendar, {
    role_name: '我们的家',
    user_id: member.userId,
    is_delete: true,
    invite_code: '0000',
    style: 'childrenCalendar',
  })
  const kept = await upload(member, 'DbAppsCalendar', theft)
  expect(pick(kept)).toEqual({ ...pick(calendar), role_name: '我们的家' })
  expect(kept.updated_at, 'so that the phone takes what the server kept').not.toBe(theft.updated_at)

  const [ofOwner] = (await download(member, 'DbCalendarUserIndex')).filter(
    (it) => it.user_id === owner.userId,
  )
  // A member tries to end the owner's place in the calendar. The answer carries an error instead
  // of failing the whole sync.
  const ended = later(ofOwner!, { is_delete: true })
  expect(await upload(member, 'DbCalendarUserIndex', ended), 'which waits on the phone for the owner').toMatchObject({
    error: expect.stringContaining('主人'),
  })

  const { messages } = connect(owner)
  await upload(owner, 'DbTags', tag(5, '菜谱', calendar))
  // Holds back the next chore, so that the rows are still in the stream of the removed member. The
  // empty download below then shows that membership is checked on reading, not just that the
  // stream was cleared in time.
  vi.spyOn(core.server.chores, 'begin').mockResolvedValueOnce()
  await upload(owner, 'DbCalendarUserIndex', later(membership, { is_delete: true }))
  // The same uuid 5 makes this a change of the first tag, written after the member was removed;
  // `later` without changes merely gives it a newer stamp.
  const secret = await upload(owner, 'DbTags', later(tag(5, '秘密', calendar), {}))
  expect(await download(member, 'DbTags'), 'before his stream is cleared').toEqual([])
  // The claimed time, 2100, lies after the tag's own of 2099. If the answer depended on that
  // comparison, a removed member could find out by trying when the tag was changed.
  const versions = JSON.stringify([['DbTags', secret.id, 5, '2100-01-01']])
  expect(await ask(member, paths.syncLost, { versions }), 'nor when it was changed').toEqual({ lost: [] })
  // The end of his own place must still reach him, though nothing else of the calendar does.
  expect(
    (await download(member, 'DbCalendarUserIndex')).find(({ id }) => id === membership.id),
  ).toMatchObject({ is_delete: true })
  const invitation = { invite_code: `${calendar.id}-${calendar.invite_code}` }
  await expect(ask(member, paths.calendarJoin, invitation)).rejects.toThrow('邀请码错误')
  // Removing a member renews the invitation, or he could come back with the code he knows. The
  // owner's open socket gets the changed calendar as its latest message.
  const [renewed] = (messages.at(-1)!.data as Json).data.DbAppsCalendar
  expect(renewed.invite_code, 'as the phone that removed him hears at once').toMatch(/^\d{8}$/)
  expect(renewed.invite_code).not.toBe(calendar.invite_code)

  await ask(member, paths.calendarJoin, { invite_code: `${calendar.id}-${renewed.invite_code}` })
  // He has joined again and so has a new place, while `membership` is still the old one. Changing
  // the old one must leave the new one alone, so the calendar's single tag is readable again.
  await upload(owner, 'DbCalendarUserIndex', later(membership, { is_delete: true, role_name: '爷爷' }))
  expect(await download(member, 'DbTags'), 'a late change of the place that has ended ends no new one').toHaveLength(1)
})

/**
 * Leaves out `updated_at`, which has to differ from what was sent and is checked apart.
 */
const pick = ({ role_name, user_id, is_delete, invite_code, style }: Json) => ({
  role_name,
  user_id,
  is_delete,
  invite_code,
  style,
})

test('a tag may have the same uuid in another calendar, but not the same name in its own', async () => {
  const [one, other] = [await logIn('13800000001'), await logIn('13800000002')]
  const [ofOne, ofOther] = [
    await upload(one, 'DbTags', tag(5, '日记', one.calendar)),
    await upload(other, 'DbTags', tag(5, '日记', other.calendar)),
  ]
  expect(ofOther.id).not.toBe(ofOne.id)
  // The row is found by its `id`, so it can take another uuid and remains the same row.
  expect(await upload(other, 'DbTags', later(ofOther, { uuid: 2222222201 }))).toMatchObject({
    id: ofOther.id,
    error: null,
  })
  // A second tag named like uuid 5, under uuid 6. By sync it is turned down with an error;
  // `calendarTag` answers with the tag that already bears the name.
  const twin = tag(6, '日记', one.calendar)
  expect(await upload(one, 'DbTags', twin)).toMatchObject({ uuid: 6, error: 'tag exists' })
  expect(await ask(one, paths.calendarTag, { tag: JSON.stringify(twin) })).toMatchObject({
    tag: { id: ofOne.id, uuid: 5 },
  })
  // The row names as its maker somebody who isn't in this calendar, so the one who uploads it is
  // entered instead.
  const borrowed = { ...tag(9, '借名', one.calendar), id: 7, user_id: other.userId }
  expect(await upload(one, 'DbTags', borrowed), 'only members are believed to have made what is brought back').toMatchObject({
    user_id: one.userId,
  })
})

test('a file follows the edits of its record: an early one that comes late changes neither, nor does another’s', async () => {
  const [one, other] = [await logIn('13800000001'), await logIn('13800000002')]
  const { calendar, userId } = one
  await ask(other, paths.calendarJoin, { invite_code: `${calendar.id}-${calendar.invite_code}` })
  // The text is both the file's content and its `file_name`, so one word shows whether record and
  // content still belong together.
  const send = async (asker: Asker, text: string, updated_at: string, changes: Json = {}) => {
    const record = { uuid: 5, user_id: userId, unique_number: 57, calendar_id: calendar.id, file_name: text, updated_at, ...changes }
    const file_info = JSON.stringify(record)
    return (await ask({ ...asker, file: toUtf8(text) }, paths.uploadFileInfo, { file_info })).DbFileInfo
  }
  const seen = (name: string) => Buffer.concat([...core.findFile(name)!.read(0, 99)]).toString()

  const edited = await send(one, 'edited', '2024-03-05 09:00:00.000000')
  // Made at 08:00 but arriving after the edit of 09:00: the answer is the record of 09:00, so that
  // the phone learns what counts.
  expect(await send(one, 'as it was', '2024-03-05 08:00:00.000000')).toEqual(edited)
  // Keeps uuid 5, the record of the other user, but claims it for the sender under his own number
  // 3. Without the check a member of the calendar could take the record over.
  const theft = { user_id: other.userId, unique_number: 3 }
  await expect(send(other, 'theft', '2099-01-01 00:00:00.000000', theft)).rejects.toThrow('只能上传自己的文件')
  // The thirtieth of February has the right shape but is no date, so a check of the pattern alone
  // would let it through.
  await expect(send(one, 'never', '2024-02-30 09:00:00.000000')).rejects.toThrow('修改时间格式错误')
  // The content is read after the three later attempts: none of them has replaced it.
  expect(seen(`${userId}-57`)).toBe('edited')
})

const day = 86_400_000
/**
 * One number serves as uuid and as `unique_number`, so file 2 of user 1 is found under the name
 * `1-2`.
 */
const file = (user_id: number, unique_number: number) => ({ uuid: unique_number, user_id, unique_number, source_type: 'record' })
const send = (asker: Asker, record: Json) =>
  ask({ ...asker, file: toUtf8('a picture') }, paths.uploadFileInfo, { file_info: JSON.stringify(record) })
/**
 * Keeps the order of `numbers`, so that results can be compared with a plain list.
 */
const has = (userId: number, numbers: number[]) => numbers.filter((number) => core.findFile(`${userId}-${number}`))
/**
 * A calendar row that shows a file by an address ending in its name, such as
 * `1-2.mp4?d=1&video=3`.
 */
const entry = (uuid: number, calendar: Json, image: string) => ({
  ...tag(uuid, '', calendar),
  content: JSON.stringify({ voice_record: { images: [`http://here/upload/record/x/${image}`] } }),
})

test('a file goes weeks after the last row that showed it; one that none has shown yet stays', async () => {
  const one = await logIn('13800000001')
  const { userId, calendar } = one
  const show = (uuid: number, image: string) => upload(one, 'DbMenstruation', entry(uuid, calendar, `${userId}-${image}`))
  // File 3 has no name here because it is the video that belongs to `film`; `draft` is never shown
  // by a row.
  const [shared, film, draft, again] = [1, 2, 4, 5]
  for (const number of [shared, film, 3, draft, again]) await send(one, file(userId, number))
  // The second address names two files, 2 in its path and 3 in `video=3`. Both have to go when row
  // 12 does.
  const rows = [await show(11, '1.jpg'), await show(12, '2.mp4?d=1&video=3'), await show(13, '5.jpg')]
  await show(14, '1.jpg')
  let days = 0
  // Replaces the clock of the running server; it reads `days` at each call, so the assignments
  // below move the time on.
  core.server.world.now = () => Date.now() + days * day
  // The rows are stamped 2099, yet their files go on day 31: the wait is counted by the server's
  // clock and not by the stamp of the phone.
  for (const row of rows) await upload(one, 'DbMenstruation', later(row, { is_delete: true }))
  days = 20
  // File 5 lost its row on day 0 and gets another on day 20. By day 31 it is shown again and must
  // stay.
  await show(15, '5.jpg')
  days = 31
  followUnusedFiles(core.server)()
  // Of the five, 1 is still shown by row 14, 5 by row 15, and 4 has never been shown. 2 and 3 have
  // been without a row for 31 days.
  await vi.waitFor(() => expect(has(userId, [shared, film, 3, draft, again])).toEqual([shared, draft, again]))
})

test('what stands in diaries and memos stays, however its address is written there', async () => {
  const one = await logIn('13800000001')
  const { userId, calendar } = one
  const address = (number: number) => `http://here/upload/note/x/${userId}-${number}.jpg?d=1`
  // Here the address is percent-encoded inside JSON that is itself a string in the row, so looking
  // for the plain address wouldn't find it.
  const diary = JSON.stringify([{ insert: { image: encodeURIComponent(address(1)) } }])
  // Here the address lies in JSON within JSON, its quotes escaped once more.
  const memo = JSON.stringify([{ insert: { nimbra_attach: JSON.stringify({ url: address(2) }) } }])
  for (const number of [1, 2, 3]) await send(one, file(userId, number))
  // Each file is first shown by an ordinary row, since one never shown would stay anyway. These
  // rows are deleted further down, which leaves 1 to the diary, 2 to the memo and 3 to nothing;
  // that 3 goes proves that the clearing has run.
  const rows = [1, 2, 3].map((number) => entry(10 + number, calendar, `${userId}-${number}.jpg`))
  const shown = await Promise.all(rows.map((row) => upload(one, 'DbMenstruation', row)))
  await upload(one, 'DbMenstruation', { ...tag(21, '', calendar), content: JSON.stringify({ dusk_leaf_diary: { diary } }) })
  await upload(one, 'DbCalendarEvent', { ...tag(22, '', calendar), remark: memo })
  for (const row of shown) await upload(one, 'DbMenstruation', later(row, { is_delete: true }))
  core.server.world.now = () => Date.now() + 31 * day
  followUnusedFiles(core.server)()
  await vi.waitFor(() => expect(has(userId, [1, 2, 3])).toEqual([1, 2]))
})

test('whoever closes his account leaves the photos that others’ records show, and nothing else', async () => {
  const [one, other] = [await logIn('13800000001'), await logIn('13800000002')]
  const { userId } = one
  const { calendar } = other
  await ask(one, paths.calendarJoin, { invite_code: `${calendar.id}-${calendar.invite_code}` })
  for (const number of [1, 2]) await send(one, file(userId, number))
  await upload(other, 'DbMenstruation', entry(11, calendar, `${userId}-1.jpg`))
  await upload(one, 'DbMenstruation', entry(12, one.calendar, `${userId}-2.jpg`))
  // Half of a third file, sent by slices and never finished, has to go with the account too.
  core.addSlice(`${userId}-3`, one.sessionId, 0, toUtf8('half'))
  const { sql } = core.server.database
  // There is no WHERE: every row gets an impossible date and a string for `images`. Erasing must
  // get through content that isn't in the expected form.
  sql.run`UPDATE rows SET content = json_set(content, '$.updated_at', '2024-02-30 00:00:00.000000', '$.images', 'x')`
  await ask(one, paths.deleteAccount, { user_id: String(userId) })
  const numbers = () => sql.all`SELECT number FROM file_parts WHERE user_id = ${userId}`.map(({ number }) => number)
  // File 1 is shown in the calendar of the other user. File 2 stood just in the calendar that went
  // with the account.
  await vi.waitFor(() => expect(numbers()).toEqual([1]))
})

/**
 * One request on a socket of its own. The answer is picked by its token, as other messages may be
 * pushed meanwhile. The socket is closed after the request has ended, because a closed connection
 * gets no answer: it would go to another socket of the phone, with token 0.
 */
async function askOnSocket(asker: Asker, request: string, data: Json) {
  const { socket, messages } = connect(asker)
  await socket.request(1, { request, calendarId: 0, data })
  socket.close()
  return messages.find(({ token }) => token === 1)!.data as Json
}
const withPicture = (userId: number, number: number) =>
  ({ content: { say: '晚霞', images: [`http://here/upload/post/x/${userId}-${number}.jpg`] } })

test('the pictures of a deleted post go at once, unless something else shows them', async () => {
  const one = await logIn('13800000001')
  const { userId, calendar } = one
  for (const number of [1, 2]) await send(one, file(userId, number))
  // Picture 2 stands in a diary as well as in its post, picture 1 in its post alone.
  await upload(one, 'DbMenstruation', entry(11, calendar, `${userId}-2.jpg`))
  for (const number of [1, 2]) {
    const { data: { post } } = await askOnSocket(one, 'ReqNewPostParams', { channel_id: 1, ...withPicture(userId, number) })
    await askOnSocket(one, 'PostLikeCollectionRequest', { operation: 'delete', post_id: post.id })
  }
  // The clock isn't moved here: a picture of a post doesn't wait for weeks as those of calendar
  // rows do.
  await vi.waitFor(() => expect(has(userId, [1, 2])).toEqual([2]))
})

test('whoever closes his account takes along what he posted; others keep his pictures in what they say', async () => {
  const [one, other] = [await logIn('13800000001'), await logIn('13800000002')]
  const { userId } = one
  for (const number of [1, 2, 3]) await send(one, file(userId, number))
  // `picture` is always a file of `one`, whoever speaks, so that others show his pictures too.
  const say = async (asker: Asker, request: string, picture: number, to: Json = {}): Promise<Json> =>
    (await askOnSocket(asker, request, { ...to, ...withPicture(userId, picture) })).data
  // This post of the other user shows picture 1 and survives the account, and so does the picture.
  const { post } = await say(other, 'ReqNewPostParams', 1, { channel_id: 1 })
  const { post: gone } = await say(one, 'ReqNewPostParams', 2, { channel_id: 1 })
  // The comment hangs on a post that is about to go, and goes with it although its author stays.
  // Nothing else shows picture 3.
  await say(other, 'PostCommentRequest', 3, { post_id: gone.id })
  // Picture 2 is in his own post and in this comment. Both are his, so nothing is left to keep it.
  await say(one, 'PostCommentRequest', 2, { post_id: post.id })
  await ask(one, paths.deleteAccount, { user_id: String(userId) })
  await vi.waitFor(() => expect(has(userId, [1, 2, 3])).toEqual([1]))
  const { sql } = core.server.database
  // His comment had been counted in `reply_number`; the count must fall back to 0 along with it.
  expect(sql.all`SELECT id, reply_number FROM posts`).toEqual([{ id: post.id, reply_number: 0 }])
  expect(sql.all`SELECT content FROM rows WHERE kind = 'DbMessages'`, 'told of what he had said').toEqual([])
})

const phone = '13800000001'
/**
 * The default is worked out at each call, so it is the code of the latest line in the log at that
 * moment.
 */
const codeOf = (line = lines.at(-1)!) => ({ phone, sms_code: line.slice(-4) })
/**
 * Certain to be wrong: `0000` for any code but `0000` itself, for which it gives `1111`.
 */
const wrongCodeOf = () => ({ phone, sms_code: codeOf().sms_code === '0000' ? '1111' : '0000' })

test('a code serves once, only who asked for it, and dies of five wrong tries', async () => {
  const [own, other] = [await logIn(phone), { device: core.register('other', 'its key') }]
  // `logIn` has already used this code. The same device may repeat the login for a short while, in
  // case the first answer never reached it.
  expect(await ask(own, paths.smsLogin, codeOf()), 'if the answer was lost').toHaveProperty('session_id')
  const newPassword = { ...codeOf(), passwd: 'ab'.repeat(32) }
  // The repetition holds for logging in alone; a used code can't set a password.
  await expect(ask(own, paths.changePassword, newPassword)).rejects.toThrow('验证码错误')
  // One minute later the login can't be repeated either.
  passed = 60_000
  await expect(ask(own, paths.smsLogin, codeOf())).rejects.toThrow('验证码错误')
  await ask(own, paths.sendSms, { phone })
  // The code is right, but another device asked for it.
  await expect(ask(other, paths.smsLogin, codeOf())).rejects.toThrow('验证码错误')
  for (let tries = 0; tries < 5; tries++)
    await expect(ask(own, paths.smsLogin, wrongCodeOf())).rejects.toThrow('验证码错误')
  // Now the code is right and comes from the right device, but the five tries before have used it
  // up.
  await expect(ask(own, paths.smsLogin, codeOf())).rejects.toThrow('验证码错误')
})

test('whoever guesses locks out others, but no number on its own device, however far the guesses are spread', async () => {
  const own = await logIn(phone)
  const guess = async (index: number) => {
    // Each guesser has a device, an address range and a phone number of its own, so a limit kept
    // by any one of these would never be reached.
    const asker = { device: core.register(`guesser ${index}`, 'its key'), address: `10.0.${index}.1` }
    // A refusal is turned into its text, so that `Promise.all` gathers the answers instead of
    // failing at the first.
    return ask(asker, paths.login, { mobile: `139${10_000_000 + index}`, password: '' }).catch(({ message }) => message)
  }
  const answers = await Promise.all(Array.from({ length: 101 }, (_, index) => guess(index)))
  expect(new Set(answers.slice(0, 100))).toEqual(new Set(['手机号或密码错误']))
  // Indexes 0 to 99 are told that the password is wrong; the 101st guess, index 100, meets the
  // limit that is common to all.
  expect(answers[100]).toBe('尝试次数过多，请稍后再试')
  await ask(own, paths.sendSms, { phone })
  // This device has logged in with the number before, so the common limit doesn't shut it out.
  expect(await ask(own, paths.smsLogin, codeOf())).toHaveProperty('session_id')
})

test('however many codes are guessed, a new phone gets in, but must not mistype', async () => {
  await logIn(phone)
  for (let index = 0; index < 100; index++) {
    const guesser = { device: core.register(`guesser ${index}`, 'its key'), address: `10.0.${index}.1` }
    const guess = { phone: `139${10_000_000 + index}`, sms_code: '0000' }
    await expect(ask(guesser, paths.smsLogin, guess)).rejects.toThrow('验证码错误')
  }
  const fresh = { device: core.register('new phone', 'its key') }
  await ask(fresh, paths.sendSms, { phone })
  // The wrong code goes first, and the right one after it is refused as well: with so many guesses
  // about, one mistake costs an unknown device its code, where it would otherwise have five tries.
  for (const code of [wrongCodeOf(), codeOf()]) await expect(ask(fresh, paths.smsLogin, code)).rejects.toThrow('验证码错误')
  await ask(fresh, paths.sendSms, { phone })
  // With a new code and no mistake the same device gets in, so it isn't shut out for good.
  expect(await ask(fresh, paths.smsLogin, codeOf())).toHaveProperty('session_id')
})

// Each case gives the code that the calendar starts with and the pattern that it must match after
// twenty wrong guesses.
test.each([
  ['stays, so that nobody can spoil it', '12345678', /^12345678$/],
  ['of four digits, as phones once made them, gives way to a long one', '1234', /^\d{8}$/],
])('a code of a calendar that is being guessed %s', async (_, code, later) => {
  const owner = await logIn(phone)
  const { id } = owner.calendar
  // Written straight into the row, because the codes that the server makes have eight digits.
  core.server.database.sql.run`UPDATE rows SET content = json_set(content, '$.invite_code', ${code}) WHERE id = ${id}`
  for (let guess = 0; guess < 20; guess++) {
    // Two users take turns, each time from another address range, so the guesses add up for the
    // calendar and not for one user or address.
    const guesser = { ...(await logIn(`1390000000${guess % 2}`)), address: `10.0.${guess}.1` }
    // The guesses run from 2000 to 2019 and thus hit neither `1234` nor `12345678`.
    const invitation = { invite_code: `${id}-${2000 + guess}` }
    await expect(ask(guesser, paths.calendarJoin, invitation)).rejects.toThrow('邀请码错误')
  }
  expect((await download(owner, 'DbAppsCalendar'))[0]!.invite_code).toMatch(later)
})

test('whoever claims the uuid of a phone neither logs it out nor gets its session', async () => {
  const own = await logIn(phone)
  // The same uuid with another key makes a device of its own beside the first. A session belongs
  // to the device and not to the uuid, so it is worth nothing here.
  const thief = core.register(own.device.uuid, 'another key')
  expect(core.findUser({ device: thief, sessionId: own.sessionId })).toBeUndefined()
  expect(core.findUser(own)).toMatchObject({ user_id: own.userId })
})

test('a password set with a code logs in, and ends the sessions before it', async () => {
  const { device, sessionId } = await logIn('13800000001')
  await ask({ device }, paths.sendSms, { phone: '13800000001' })
  const [passwd, sms_code] = ['ab'.repeat(32), lines.at(-1)!.slice(-4)]
  await ask({ device }, paths.changePassword, { phone: '13800000001', passwd, sms_code })
  // Even the session of the phone that set the password has ended; it has to log in anew.
  expect(core.findUser({ device, sessionId })).toBeUndefined()
  const wrong = { mobile: '13800000001', password: 'cd'.repeat(32) }
  await expect(ask({ device }, paths.login, wrong)).rejects.toThrow('手机号或密码错误')
  expect(await ask({ device }, paths.login, { ...wrong, password: passwd })).toMatchObject({
    app_user_info: { user_id: 1 },
  })
})

test('a new password throws out whoever logs in with the old one meanwhile, by a desktop’s code, or is idle', async () => {
  const own = await logIn(phone)
  // The reply is an object and so counts as true, which the mock of `isPassword` below relies on.
  const change = async (password: string) => {
    await ask(own, paths.sendSms, { phone })
    return ask(own, paths.changePassword, { ...codeOf(), passwd: password })
  }
  const [old, fresh] = ['ab'.repeat(32), 'cd'.repeat(32)]
  await change(old)
  const thief = { device: core.register('thief', 'its key') }
  const byPassword = () => ask(thief, paths.login, { mobile: phone, password: old })
  const asker = { ...thief, sessionId: (await byPassword()).session_id }
  const close = vi.fn()
  // This socket asks for nothing and is sent nothing, so no traffic would show that its session
  // has ended.
  const idle = core.connect(asker, { send() {}, close })
  const code = { qr_code: 'qr_login-1' }
  const desktop = { device: core.register('desktop', 'its key') }
  // Not awaited, since the answer comes when a phone has dealt with the code: the empty `confirm`
  // scans it, `ok` agrees.
  const shown = ask(desktop, paths.qrLogin, code)
  for (const confirm of ['', 'ok']) await ask(asker, paths.qrLoginMobile, { ...code, confirm })
  await shown

  const isPassword = vi.spyOn(passwords, 'isPassword')
  // Sets the new password in the middle of checking the old one, and then calls the old one right.
  // The login must still fail, so the server has to look again after the check.
  isPassword.mockImplementationOnce(async () => !!(await change(fresh)))
  await expect(byPassword()).rejects.toThrow('手机号或密码错误')
  // The code was confirmed under the old password but not yet turned into a session. It must not
  // give one now.
  expect(await ask(desktop, paths.qrLogin, code)).toEqual({ qr_login: { status: 2 } })
  // `isLive` has to come first: it finds that the session has ended and closes the carrier, so the
  // count is 1 and would still be 0 before it.
  expect([idle.isLive(), close.mock.calls.length]).toEqual([false, 1])
})

test('names and cities of strangers aren’t to be had by their numbers, those of relatives and of who posts are', async () => {
  const [one, relative, author] = [await logIn(phone), await logIn('13800000002'), await logIn('13800000003')]
  const { id, invite_code } = one.calendar
  await ask(relative, paths.calendarJoin, { invite_code: `${id}-${invite_code}` })
  await askOnSocket(author, 'ReqNewPostParams', { channel_id: 1, content: { say: '晚霞' } })
  const strangers: number[] = []
  // One more than the hundred strangers whom a user may look up.
  for (let index = 0; index < 101; index++) strangers.push(findOrMakeUser(core.server, `wechat:${index}`))
  const seen = async (ids: number[]) => (await ask(one, paths.users, { userids: ids.join() })).map((user: Json) => user.user_id)
  expect(await seen(strangers)).toEqual(strangers.slice(0, 100))
  const known = [one, relative, author].map(({ userId }) => userId)
  // The hundred are used up, so even strangers seen before are left out. A relative and somebody
  // who has posted aren't counted and still come.
  expect(await seen([...known, ...strangers])).toEqual(known)
})

test('nobody reads what a closed account wrote in the files of the database', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'core-'))
  core.close()
  core = openCore(join(folder, 'server.db'))
  // By default the uuid would be the phone number itself, and the search below could find it in
  // what is kept of the device.
  const one = await logIn(phone, 'tablet')
  // Twenty texts of growing length: uuid 10 gives 200 characters or 600 bytes in UTF-8, uuid 29
  // gives 1682 or 5046. Traces are thus sought of short rows and of long ones.
  for (let uuid = 10; uuid < 30; uuid++)
    await upload(one, 'DbMenstruation', { ...tag(uuid, '', one.calendar), content: '秘密'.repeat(uuid ** 2) })
  // Searches the raw bytes of each file in the folder, so it also finds what SQLite has deleted
  // but not overwritten, or keeps beside the main file.
  const traces = () =>
    readdirSync(folder).filter((name) => ['秘密', phone].some((text) => readFileSync(join(folder, name)).includes(text)))
  // The search must find something first, or finding nothing later would prove nothing.
  expect(traces()).not.toEqual([])
  await ask(one, paths.deleteAccount, { user_id: String(one.userId) })
  await vi.waitFor(() => expect(traces()).toEqual([]))
  rmSync(folder, { recursive: true })
})

test('what a closed account leaves goes all the same when the server is stopped meanwhile', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'core-'))
  // Opens the same file again, as a restart would. The first call just leaves the database in
  // memory behind.
  const reopen = () => {
    core.close()
    core = openCore(join(folder, 'server.db'))
  }
  reopen()
  const { calendar, ...one } = await logIn(phone)
  // `json_each` makes one row of each element; its `key` runs from 0 to 4999 and gives the uuids 1
  // to 5000. That is enough work for the erasing to be caught midway.
  const many = JSON.stringify(Array(5000).fill(0))
  core.server.database.sql.run`INSERT INTO rows (kind, uuid, calendar_id, owner_id, updated_at, edited_at, content)
    SELECT 'DbMenstruation', key + 1, ${calendar.id}, 0, '', '', '{}' FROM json_each(${many})`
  await ask(one, paths.deleteAccount, { user_id: String(one.userId) })
  // Nothing is awaited between the answer and the closing. The new core takes up unfinished chores
  // in its constructor, and they must bring the table down to nothing.
  reopen()
  await vi.waitFor(() => expect(core.server.database.sql.all`SELECT id FROM rows`).toEqual([]))
  rmSync(folder, { recursive: true })
})

test('another device logs in by a scanned code, once, and only if the phone that scanned it says so', async () => {
  const [phone, thief] = [await logIn('13800000001'), await logIn('13800000002')]
  const desktop = { device: core.register('desktop', 'its key', '{"model":"书房电脑"}') }
  const code = { qr_code: 'qr_login-123' }
  const answer = (asker: Asker, confirm: string) => ask(asker, paths.qrLoginMobile, { ...code, confirm })
  const expired = '二维码已过期'
  // No desktop has shown this code yet, so it can't be scanned.
  await expect(answer(phone, '')).rejects.toThrow(expired)
  const first = ask(desktop, paths.qrLogin, code)
  // The desktop's request stays open until the phone agrees. Scanning has to wait until the server
  // knows the code, or it would be refused as above.
  await vi.waitFor(() => expect(core.server.loginCodes.size).toBe(1))
  // Agreeing without having scanned is refused.
  await expect(answer(phone, 'ok')).rejects.toThrow(expired)
  // An empty `confirm` is the scan. The same phone may repeat it and is told the name of the
  // device each time.
  for (const _ of ['first', 'again']) expect(await answer(phone, '')).toMatchObject({ device: { name: '书房电脑' } })
  // The code now belongs to the phone that scanned it first; another user can neither scan,
  // confirm nor cancel it.
  for (const confirm of ['', 'ok', 'cancel']) await expect(answer(thief, confirm)).rejects.toThrow(expired)
  expect(await answer(phone, 'ok')).toEqual({})
  for (const confirm of ['', 'cancel']) await expect(answer(phone, confirm)).rejects.toThrow(expired)
  const scanned = await first
  expect(scanned).toMatchObject({ qr_login: { status: 1 }, app_user_info: { user_id: phone.userId } })
  expect(scanned.app_user_info).not.toHaveProperty('free_points')
  // The first answer, status 1, says who agreed but brings no session. Asking again with the code
  // gives status 3 and the session, and uses the code up.
  const { qr_login, session_id: sessionId } = await ask(desktop, paths.qrLogin, code)
  expect(qr_login).toMatchObject({ status: 3, default_calendar: { calendar: { id: phone.calendar.id } } })
  expect(core.findUser({ ...desktop, sessionId })).toMatchObject({ user_id: phone.userId })
  await expect(answer(phone, 'ok')).rejects.toThrow(expired)
})

test('a phone that is further than the server, which has lost its latest data, gets everything anew', async () => {
  const phone = await logIn('13800000001')
  await upload(phone, 'DbTags', tag(5, '日记', phone.calendar))
  // Positions start at about the present time in milliseconds, some 1.7 × 10¹², while 2 ** 50 is
  // about 1.1 × 10¹⁵ and so beyond any that this server has given. It must not answer that there
  // is nothing new.
  const { items } = await ask(phone, paths.syncIncremental, { param: JSON.stringify({ DbTags: 2 ** 50 }) })
  expect(items).toMatchObject([{ data: [{ name: '日记' }] }])
})

test('a long wait ends with what another phone of the user writes', async () => {
  const [phone, tablet] = [await logIn('13800000001'), await logIn('13800000001', 'tablet')]
  const waiting = ask(tablet, paths.wait)
  // `ask` has run just to its first `await`; this lets it go on before the other phone writes.
  await Promise.resolve()
  await upload(phone, 'DbTags', tag(5, '日记', phone.calendar))
  expect(await waiting).toMatchObject({ action: 'data', data: { DbTags: [{ name: '日记' }] } })
})

test('whoever has logged out hears nothing more of what he waited for', async () => {
  const [phone, tablet] = [await logIn('13800000001'), await logIn('13800000001', 'tablet')]
  const waiting = ask(tablet, paths.wait)
  // A whole request in between gives the wait time to begin, so that the session ends during it
  // and not before.
  await ask(tablet, paths.chatPrompts)
  core.endSession(tablet.device)
  await upload(phone, 'DbTags', tag(5, '日记', phone.calendar))
  // The write ends the wait, but `call` looks at the session once more before it hands the answer
  // out.
  await expect(waiting).rejects.toThrow('登录已过期')
})

test.each([
  ['kept as a sound file', 'cloud', 1],
  ['not kept', 'smart', 0],
])('speech is answered with a text and %s (%s)', async (_, storageMode, files) => {
  const phone = await logIn('13800000001')
  const { socket, messages } = connect(phone)
  socket.hear({ type: SpeechType.start, token: 1, payload: toUtf8(JSON.stringify({ sourceType: 'record', storageMode })) })
  const { channelKey } = messages[0]!.data as Json
  // Its length goes into a single byte below, so the header must stay under 256 bytes.
  const header = toUtf8(JSON.stringify({ version: 1, channel_key: channelKey, timestamp: 0, extra: null }))
  // Counts as one second, at 32 bytes a millisecond; the answer speaks of 1.0 seconds and the
  // address of `duration=1000`.
  const audio = new Uint8Array(32_000).fill(1)
  // Four bytes for the length of the header, then the header, then the sound.
  const payload = Buffer.concat([Uint8Array.of(0, 0, 0, header.length), header, audio])
  socket.hear({ type: SpeechType.audio, token: 2, payload })
  // The end has the same length and header, but no sound behind them.
  socket.hear({ type: SpeechType.end, token: 3, payload: payload.subarray(0, 4 + header.length) })
  await expect.poll(() => messages.length).toBe(2)
  const { text, end, url } = messages[1]!.data as Json
  expect([text, end]).toEqual(['（测试语音）收到一段 1.0 秒的录音。', true])
  const names = [...url.matchAll(/\/(\d+-\d+)\.wav\?b=1&duration=1000/g)].map(([, name]) => name as string)
  // The 32,044 bytes are the 32,000 of sound and the 44 of a WAV header. When nothing is kept, no
  // name is found and both lists are empty.
  expect(names.map((name) => core.findFile(name)!.length)).toEqual(Array(files).fill(32_044))
  expect(core.server.database.sql.get`SELECT count(*) AS count FROM file_parts`).toEqual({ count: files })
})

test('a phone gets what came to its user after its newest message, even at the same moment', async () => {
  const [phone, stranger] = [await logIn('13800000001'), await logIn('13800000002')]
  const updated_at = '2024-03-05 08:00:00.000000'
  const { socket, messages } = connect(phone)
  // The three share one time, so the time alone can't tell which of them the phone already has.
  for (const title of ['一', '二', '三']) core.leaveMessage(phone.userId, { title, updated_at })
  core.leaveMessage(stranger.userId, { title: '四' })
  // `splice(0)` takes out what has been pushed and empties the array, so that it later holds just
  // what the request brings. The first message taken is `一`.
  const [{ message }] = messages.splice(0).map(({ data }) => data as Json) as [Json]
  // The `id` settles the tie: of the messages at this moment, those after `一` are still to come.
  const data = { last_time: updated_at, last_id: message.id }
  await socket.request(1, { request: 'ReqUnreadMessage', calendarId: 0, data })
  // The rows come before the answer that counts them. `四` is missing because it was left for
  // another user.
  const [change, answer] = messages as [Message, Message]
  expect((change.data as Json).data.DbMessages.map(({ title }: Json) => title)).toEqual(['二', '三'])
  expect(answer).toMatchObject({ response: 'RespUnreadMessageList', token: 1, data: { count: 2 } })
})
