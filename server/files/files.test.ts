/*
 * Follows files from upload to removal through the requests a phone would send, against one
 * running core. An upload stores a file under "<user id>-<unique number>"; rows, posts and
 * comments then show it by an address that ends in that name, and their deletion or a closed
 * account lets it go. Tests about weeks of waiting replace the server's clock and start the search
 * for unused files themselves. Removal goes on in the background after the answer, so its outcome
 * is polled for rather than looked up once.
 */
import { expect, test, vi } from 'vitest'
import { toUtf8 } from '#protocol/bytes.ts'
import { paths } from '#protocol/names.ts'
import type { Asker } from '../core.ts'
import { ask, askOnSocket, core, type Json, later, logIn, tag, upload } from '../testing/open-core.ts'
import { followUnusedFiles } from './unused-files.ts'

const day = 86_400_000
const file = (user_id: number, unique_number: number) => ({ uuid: unique_number, user_id, unique_number, source_type: 'record' })
/**
 * Without is_slice_upload the bytes travel with the record, so one request both stores and
 * completes the file.
 */
const send = (asker: Asker, record: Json) =>
  ask({ ...asker, file: toUtf8('a picture') }, paths.uploadFileInfo, { file_info: JSON.stringify(record) })
/**
 * Keeps the order asked for, so a result compares directly with a plain list of the numbers that
 * should be left.
 */
const has = (userId: number, numbers: number[]) => numbers.filter((number) => core.findFile(`${userId}-${number}`))
const entry = (uuid: number, calendar: Json, image: string) => ({
  ...tag(uuid, '', calendar),
  content: JSON.stringify({ voice_record: { images: [`http://here/upload/record/x/${image}`] } }),
})
const withPicture = (userId: number, number: number) =>
  ({ content: { say: '晚霞', images: [`http://here/upload/post/x/${userId}-${number}.jpg`] } })

test('a file follows the edits of its record: an early one that comes late changes neither, nor does another’s', async () => {
  const [one, other] = [await logIn('13800000001'), await logIn('13800000002')]
  const { calendar, userId } = one
  await ask(other, paths.calendarJoin, { invite_code: `${calendar.id}-${calendar.invite_code}` })
  // Each call edits the same record unless told otherwise. The text serves as file name and as
  // bytes, so both the answer and the stored file tell which edit won.
  const send = async (asker: Asker, text: string, updated_at: string, changes: Json = {}) => {
    const record = { uuid: 5, user_id: userId, unique_number: 57, calendar_id: calendar.id, file_name: text, updated_at, ...changes }
    const file_info = JSON.stringify(record)
    return (await ask({ ...asker, file: toUtf8(text) }, paths.uploadFileInfo, { file_info })).DbFileInfo
  }
  const seen = (name: string) => Buffer.concat([...core.findFile(name)!.read(0, 99)]).toString()

  const edited = await send(one, 'edited', '2024-03-05 09:00:00.000000')
  // Sent second but edited an hour earlier: the stored row keeps 09:00, which differs from the
  // time sent, so the bytes are dropped and the answer is the row as it was.
  expect(await send(one, 'as it was', '2024-03-05 08:00:00.000000')).toEqual(edited)
  // The sender names himself as owner and the time is far ahead, so neither the first check nor
  // age stops this; only the owner of the record already stored under that uuid does.
  const theft = { user_id: other.userId, unique_number: 3 }
  await expect(send(other, 'theft', '2099-01-01 00:00:00.000000', theft)).rejects.toThrow('只能上传自己的文件')
  // Has the right shape, but February has no 30th.
  await expect(send(one, 'never', '2024-02-30 09:00:00.000000')).rejects.toThrow('修改时间格式错误')
  expect(seen(`${userId}-57`)).toBe('edited')
})

test('a personal file keeps its own time, whatever others’ clocks say', async () => {
  const [one, other] = [await logIn('13800000001'), await logIn('13800000002')]
  // Comes first, so that a time moved behind the latest one known would show in the next upload.
  await send(other, { ...file(other.userId, 1), updated_at: '2099-01-01 00:00:00.000000' })
  const updated_at = '2024-03-05 09:00:00.000000'
  expect((await send(one, { ...file(one.userId, 2), updated_at })).DbFileInfo).toHaveProperty('updated_at', updated_at)
})

test('a file goes weeks after the last row that showed it; one that none has shown yet stays', async () => {
  const one = await logIn('13800000001')
  const { userId, calendar } = one
  const show = (uuid: number, image: string) => upload(one, 'DbMenstruation', entry(uuid, calendar, `${userId}-${image}`))
  const [shared, film, draft, again] = [1, 2, 4, 5]
  // File 4 is the one that no row ever shows.
  for (const number of [shared, film, 3, draft, again]) await send(one, file(userId, number))
  const { sql } = core.server.database
  // As an older server has stored it.
  sql.run`UPDATE file_parts SET version = 0 WHERE number = ${film}`
  // Slices are found by comparing their version with `whole`, so both tables must change together.
  // 0 is falsy but not null, and the search for due files asks for null.
  sql.run`UPDATE file_versions SET whole = 0 WHERE number = ${film}`
  // The film's address names two files, 2 itself and 3 in its query, so both must go with row 12.
  const rows = [await show(11, '1.jpg'), await show(12, '2.mp4?d=1&video=3'), await show(13, '5.jpg')]
  // Still shows file 1 after row 11 is deleted.
  await show(14, '1.jpg')
  let days = 0
  // Reads `days` at each call, so assigning to it later moves the clock.
  core.server.world.now = () => Date.now() + days * day
  for (const row of rows) await upload(one, 'DbMenstruation', later(row, { is_delete: true }))
  days = 20
  // Shows file 5 again before its weeks are over, which ends its wait.
  await show(15, '5.jpg')
  days = 31
  // The returned function is called at once: today's look still takes place, but the daily one is
  // cancelled.
  followUnusedFiles(core.server)()
  await vi.waitFor(() => expect(has(userId, [shared, film, 3, draft, again])).toEqual([shared, draft, again]))
})

test('what stands in diaries, memos and posts stays, however its address is written there', async () => {
  const one = await logIn('13800000001')
  const { userId, calendar } = one
  const address = (number: number) => `http://here/upload/note/x/${userId}-${number}.jpg?d=1`
  // The address is percent-encoded inside JSON, which becomes a string within another JSON text
  // below.
  const diary = JSON.stringify([{ insert: { image: encodeURIComponent(address(1)) } }])
  const memo = JSON.stringify([{ insert: { nimbra_attach: JSON.stringify({ url: address(2) }) } }])
  for (const number of [1, 2, 3, 4]) await send(one, file(userId, number))
  // Every file is shown by a row first, as one that was never shown would stay anyway. File 3 has
  // nothing else and must go, which proves that the search ran.
  const rows = [1, 2, 3, 4].map((number) => entry(10 + number, calendar, `${userId}-${number}.jpg`))
  const shown = await Promise.all(rows.map((row) => upload(one, 'DbMenstruation', row)))
  await upload(one, 'DbMenstruation', { ...tag(21, '', calendar), content: JSON.stringify({ dusk_leaf_diary: { diary } }) })
  await upload(one, 'DbCalendarEvent', { ...tag(22, '', calendar), remark: memo })
  // The text before the address is long and full of digits joined by a hyphen, much like file
  // names.
  const post = { say: '36-37.2度，'.repeat(1000), images: [address(4)] }
  await askOnSocket(one, 'ReqNewPostParams', { channel_id: 1, content: post })
  for (const row of shown) await upload(one, 'DbMenstruation', later(row, { is_delete: true }))
  core.server.world.now = () => Date.now() + 31 * day
  followUnusedFiles(core.server)()
  await vi.waitFor(() => expect(has(userId, [1, 2, 3, 4])).toEqual([1, 2, 4]))
})

test('whoever closes his account leaves the photos that others’ records show, and nothing else', async () => {
  const [one, other] = [await logIn('13800000001'), await logIn('13800000002')]
  const { userId } = one
  const { calendar } = other
  await ask(one, paths.calendarJoin, { invite_code: `${calendar.id}-${calendar.invite_code}` })
  for (const number of [1, 2]) await send(one, file(userId, number))
  await upload(other, 'DbMenstruation', entry(11, calendar, `${userId}-1.jpg`))
  await upload(one, 'DbMenstruation', entry(12, one.calendar, `${userId}-2.jpg`))
  // Never completed, so this file has only an arriving version; closing the account must remove
  // that too.
  core.addSlice(`${userId}-3`, one.sessionId, 0, toUtf8('half'))
  const { sql } = core.server.database
  // Gives every row an impossible date and a text under `images`. The address deeper in the
  // content stays, so file 1 is still shown.
  sql.run`UPDATE rows SET content = json_set(content, '$.updated_at', '2024-02-30 00:00:00.000000', '$.images', 'x')`
  await ask(one, paths.deleteAccount, { user_id: String(userId) })
  // Counts slices themselves, since looking up files would not reveal leftovers of an incomplete
  // one.
  const numbers = () => sql.all`SELECT number FROM file_parts WHERE user_id = ${userId}`.map(({ number }) => number)
  await vi.waitFor(() => expect(numbers()).toEqual([1]))
})

test('the pictures of a deleted post or reply go at once, unless something else shows them', async () => {
  const one = await logIn('13800000001')
  const { userId, calendar } = one
  for (const number of [1, 2, 3]) await send(one, file(userId, number))
  await upload(one, 'DbMenstruation', entry(11, calendar, `${userId}-2.jpg`))
  for (const number of [1, 2]) {
    const { data: { post } } = await askOnSocket(one, 'ReqNewPostParams', { channel_id: 1, ...withPicture(userId, number) })
    // No clock is moved here: files of deleted posts are marked as let go since 0, which is due at
    // any time.
    await askOnSocket(one, 'PostLikeCollectionRequest', { operation: 'delete', post_id: post.id })
  }
  const { data: { post } } = await askOnSocket(one, 'ReqNewPostParams', { channel_id: 1, ...withPicture(userId, 2) })
  const comment = async (picture: number, to: Json) =>
    (await askOnSocket(one, 'PostCommentRequest', { post_id: post.id, ...to, ...withPicture(userId, picture) })).data.Comment
  const { id } = await comment(2, {})
  // Only its parent is deleted below, so picture 3 goes only if replies go along with their
  // comment.
  await comment(3, { parent_id: id })
  await askOnSocket(one, 'PostLikeCollectionRequest', { operation: 'delete', operation_type: 'comment', post_id: id })
  await vi.waitFor(() => expect(has(userId, [1, 2, 3])).toEqual([2]))
})

test('whoever closes his account takes along what he posted; others keep his pictures in what they say', async () => {
  const [one, other] = [await logIn('13800000001'), await logIn('13800000002')]
  const { userId } = one
  for (const number of [1, 2, 3]) await send(one, file(userId, number))
  const say = async (asker: Asker, request: string, picture: number, to: Json = {}): Promise<Json> =>
    (await askOnSocket(asker, request, { ...to, ...withPicture(userId, picture) })).data
  const { post } = await say(other, 'ReqNewPostParams', 1, { channel_id: 1 })
  const { post: gone } = await say(one, 'ReqNewPostParams', 2, { channel_id: 1 })
  // Another user's comment, but under a post that disappears, so picture 3 loses its last place.
  await say(other, 'PostCommentRequest', 3, { post_id: gone.id })
  await say(one, 'PostCommentRequest', 2, { post_id: post.id })
  await ask(one, paths.deleteAccount, { user_id: String(userId) })
  await vi.waitFor(() => expect(has(userId, [1, 2, 3])).toEqual([1]))
  const { sql } = core.server.database
  expect(sql.all`SELECT id, reply_number FROM posts`).toEqual([{ id: post.id, reply_number: 0 }])
  expect(sql.all`SELECT content FROM rows WHERE kind = 'DbMessages'`, 'told of what he had said').toEqual([])
})

test('of somebody’s many pictures one is made smaller, then another user’s', async () => {
  const [one, other] = [await logIn('13800000011'), await logIn('13800000012')]
  for (const asker of [one, other]) await send(asker, file(asker.userId, 1))
  const made: number[] = []
  const show = async (userId: number, size: number) => {
    // Noted after the wait, so the list holds the order of completion.
    await core.findSmallPicture(`${userId}-1`, size)
    made.push(userId)
  }
  // Different sizes, so none can reuse another's result. A user's next picture joins the common
  // queue only when his last is done; by then the other user's already waits there.
  await Promise.all([show(one.userId, 16), show(one.userId, 32), show(one.userId, 64), show(other.userId, 16)])
  expect(made).toEqual([one.userId, other.userId, one.userId, one.userId])
})
