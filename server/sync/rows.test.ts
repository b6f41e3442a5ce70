/*
 * Runs whole requests against an open core: users log in, upload rows, and the answers show what
 * was stored or refused. The first half checks identity, authorship and limits of single rows. The
 * last two tests leave a wait open on a second device while the first one writes.
 */
import { expect, test } from 'vitest'
import { paths } from '#protocol/names.ts'
import { ask, core, later, logIn, tag, upload } from '../testing/open-core.ts'

test('a tag may have the same uuid in another calendar, but not the same name in its own', async () => {
  const [one, other] = [await logIn('13800000001'), await logIn('13800000002')]
  const [ofOne, ofOther] = [
    await upload(one, 'DbTags', tag(5, '日记', one.calendar)),
    await upload(other, 'DbTags', tag(5, '日记', other.calendar)),
  ]
  expect(ofOther.id).not.toBe(ofOne.id)
  // No row has the new uuid, so rowAt falls back to id and name and finds the same row; checkName
  // leaves out that id.
  expect(await upload(other, 'DbTags', later(ofOther, { uuid: 2222222201 }))).toMatchObject({
    id: ofOther.id,
    error: null,
  })
  const twin = tag(6, '日记', one.calendar)
  expect(await upload(one, 'DbTags', twin)).toMatchObject({ uuid: 6, error: 'tag exists' })
  expect(await ask(one, paths.calendarTag, { tag: JSON.stringify(twin) })).toMatchObject({
    tag: { id: ofOne.id, uuid: 5 },
  })
  // The id makes it look like a row that was lost, but makerOf keeps the sent user_id only for a
  // member of this calendar.
  const borrowed = { ...tag(9, '借名', one.calendar), id: 7, user_id: other.userId }
  expect(await upload(one, 'DbTags', borrowed), 'only members are believed to have made what is brought back').toMatchObject({
    user_id: one.userId,
  })
  const nameless = later(borrowed, { user_id: undefined })
  expect(await upload(one, 'DbTags', nameless), 'and its author stays').toHaveProperty('user_id', one.userId)
})

test('a phone that is further than the server, which has lost its latest data, gets everything anew', async () => {
  const phone = await logIn('13800000001')
  await upload(phone, 'DbTags', tag(5, '日记', phone.calendar))
  // The position lies beyond the latest one, so download starts again from 0.
  const { items } = await ask(phone, paths.syncIncremental, { param: JSON.stringify({ DbTags: 2 ** 50 }) })
  expect(items).toMatchObject([{ data: [{ name: '日记' }] }])
})

test('a row that no search could read is refused: it would spoil the account books of all others', async () => {
  const phone = await logIn('13800000001')
  // SQLite's JSON functions stop at 1000 levels, though JSON.parse reads 1001.
  const nested = JSON.parse('['.repeat(1001) + ']'.repeat(1001))
  expect(await upload(phone, 'DbComments', { uuid: 5, nested })).toMatchObject({ error: '内容过长' })
})

test('a long wait ends with what another phone of the user writes', async () => {
  const [phone, tablet] = [await logIn('13800000001'), await logIn('13800000001', 'tablet')]
  const waiting = ask(tablet, paths.wait)
  // The feed notes a change only for those already listening, so the wait gets a turn to begin
  // before the upload.
  await Promise.resolve()
  await upload(phone, 'DbTags', tag(5, '日记', phone.calendar))
  expect(await waiting).toMatchObject({ action: 'data', data: { DbTags: [{ name: '日记' }] } })
})

test('whoever has logged out hears nothing more of what he waited for', async () => {
  const [phone, tablet] = [await logIn('13800000001'), await logIn('13800000001', 'tablet')]
  const waiting = ask(tablet, paths.wait)
  await ask(tablet, paths.chatPrompts)
  core.endSession(tablet.device)
  await upload(phone, 'DbTags', tag(5, '日记', phone.calendar))
  await expect(waiting).rejects.toThrow('登录已过期')
})
