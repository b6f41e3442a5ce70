/*
 * Logs users in against a running core, sends rows with `upload` and compares what the server
 * kept, answers or pushes. The tests cover which fields and memberships a member or an owner may
 * change, when an invite code is renewed and how long a calendar's row may be. Steps within a test
 * build on the rows that earlier steps left.
 */
import { expect, test, vi } from 'vitest'
import { paths } from '#protocol/names.ts'
import { ask, connect, core, download, type Json, later, logIn, tag, upload } from '../testing/open-core.ts'

test('a member changes what a calendar shows, but not whose it is, and reads nothing once removed', async () => {
  const [owner, member] = [await logIn('13800000001'), await logIn('13800000002')]
  const { calendar } = owner
  const membership = await ask(member, paths.calendarJoin, {
    invite_code: `${calendar.id}-${calendar.invite_code}`,
  })

  // Of these five fields only the name is a member's to change. The other four must come back as
  // the owner's calendar had them.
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
  const ended = later(ofOwner!, { is_delete: true })
  expect(await upload(member, 'DbCalendarUserIndex', ended), 'which waits on the phone for the owner').toMatchObject({
    error: expect.stringContaining('主人'),
  })

  const { messages } = connect(owner)
  await upload(owner, 'DbTags', tag(5, '菜谱', calendar))
  // Swallows the next chore, the one that the removal begins, so the member's old rows aren't
  // cleared yet and the download has to hold them back by itself.
  vi.spyOn(core.server.chores, 'begin').mockResolvedValueOnce()
  await upload(owner, 'DbCalendarUserIndex', later(membership, { is_delete: true }))
  const secret = await upload(owner, 'DbTags', later(tag(5, '秘密', calendar), {}))
  expect(await download(member, 'DbTags'), 'before his stream is cleared').toEqual([])
  // Asking by the exact id must not tell him that the tag exists or was changed, so the list stays
  // empty.
  const versions = JSON.stringify([['DbTags', secret.id, 5, '2100-01-01']])
  expect(await ask(member, paths.syncLost, { versions }), 'nor when it was changed').toEqual({ lost: [] })
  expect(
    (await download(member, 'DbCalendarUserIndex')).find(({ id }) => id === membership.id),
  ).toMatchObject({ is_delete: true })
  const invitation = { invite_code: `${calendar.id}-${calendar.invite_code}` }
  await expect(ask(member, paths.calendarJoin, invitation)).rejects.toThrow('邀请码错误')
  const [renewed] = (messages.at(-1)!.data as Json).data.DbAppsCalendar
  expect(renewed.invite_code, 'as the phone that removed him hears at once').toMatch(/^\d{8}$/)
  expect(renewed.invite_code).not.toBe(calendar.invite_code)

  await ask(member, paths.calendarJoin, { invite_code: `${calendar.id}-${renewed.invite_code}` })
  // He has a second membership by now, and this change carries the row of the first. Tag 5 was
  // saved twice but is one row, hence the length of 1.
  await upload(owner, 'DbCalendarUserIndex', later(membership, { is_delete: true, role_name: '爷爷' }))
  expect(await download(member, 'DbTags'), 'a late change of the place that has ended ends no new one').toHaveLength(1)
})

test('a member can neither make himself irremovable, nor be brought back by the owner', async () => {
  const [owner, member] = [await logIn('13800000001'), await logIn('13800000002')]
  const { calendar } = owner
  const place = await ask(member, paths.calendarJoin, { invite_code: `${calendar.id}-${calendar.invite_code}` })
  // No later change could carry a newer time than this one, not even his removal, so it has to be
  // refused outright.
  const forged = { ...place, settingds: '{"a":1}', updated_at: '9999-12-31 23:59:59.999999' }
  expect(await upload(member, 'DbCalendarUserIndex', forged)).toHaveProperty('error', '修改时间格式错误')
  const ended = await upload(owner, 'DbCalendarUserIndex', later(place, { is_delete: true }))
  // Even the owner's own change leaves an ended membership ended.
  const revived = { ...ended, is_delete: false, updated_at: '2099-01-02 00:00:00.000000' }
  expect(await upload(owner, 'DbCalendarUserIndex', revived)).toHaveProperty('is_delete', true)
  await expect(ask(member, paths.calendarTag, { tag: JSON.stringify(tag(5, '', calendar)) })).rejects.toThrow('不是这个日历的成员')
})

const pick = ({ role_name, user_id, is_delete, invite_code, style }: Json) => ({
  role_name,
  user_id,
  is_delete,
  invite_code,
  style,
})

// The third value is the pattern that the code must match in the end. Named `later`, it hides the
// imported helper inside this test.
test.each([
  ['stays, so that nobody can spoil it', '12345678', /^12345678$/],
  ['of four digits, as phones once made them, gives way to a long one', '1234', /^\d{8}$/],
])('a code of a calendar that is being guessed %s', async (_, code, later) => {
  const owner = await logIn('13800000001')
  const { id } = owner.calendar
  // Written straight into the database, since new calendars get eight digits and an upload keeps
  // the old code.
  core.server.database.sql.run`UPDATE rows SET content = json_set(content, '$.invite_code', ${code}) WHERE id = ${id}`
  // The codes 2000 to 2019 miss both 1234 and 12345678. The short one gives way only if
  // `triesOfShortCode` is at most 20.
  for (let guess = 0; guess < 20; guess++) {
    // Two users take turns, each time from another address: guess 13 comes from the second one at
    // 10.0.13.1.
    const guesser = { ...(await logIn(`1390000000${guess % 2}`)), address: `10.0.${guess}.1` }
    const invitation = { invite_code: `${id}-${2000 + guess}` }
    await expect(ask(guesser, paths.calendarJoin, invitation)).rejects.toThrow('邀请码错误')
  }
  expect((await download(owner, 'DbAppsCalendar'))[0]!.invite_code).toMatch(later)
})

test('no calendar is as long as a novel: all of a family are read with each of its records', async () => {
  const owner = await logIn('13800000001')
  const cover = 'x'.repeat(50_000)
  expect(await upload(owner, 'DbAppsCalendar', { uuid: 5, cover })).toMatchObject({ error: '内容过长' })
})
