/*
 * Checks how a user's JSON is read and how what arrives is joined with the row stored here. The
 * local store is opened first and then the mirrors, before each test. Most tests go through
 * updateUser, which gives back the one live object of a user, so they keep the object from an
 * early call and read later changes from it.
 */
import { beforeEach, expect, test } from 'vitest'
import { setLoginUserId } from '#app/base/login.ts'
import { openLocalStore } from '#app/store/local-store.ts'
import { DbUser, dbUsers, getLoginUser } from './db-user.ts'
import { openMirrors } from '#app/store/mirror.ts'
import { MembershipCard } from './membership-card.ts'
import { updateUser } from './save-user.ts'

beforeEach(async () => {
  await openLocalStore()
  await openMirrors()
})

// A user_id that is missing or 0 gives way to id for userId, while remoteId prefers id: { id: 3,
// user_id: 4 } gives 4 and 3.
test.each([
  [{ user_id: 7 }, 7, 7],
  [{ id: 9 }, 9, 9],
  [{ id: 9, user_id: 0 }, 9, 9],
  [{ id: 3, user_id: 4 }, 4, 3],
])('%j is read as the user %i', (json, userId, remoteId) => {
  expect(DbUser.fromJson(json)).toMatchObject({ userId, remoteId, freeLevel: 0, attribute: '' })
})

test('a user without a number is refused', () => {
  expect(() => DbUser.fromJson({ user_name: '小明' })).toThrow('id')
})

test('the server\'s version replaces the stored one, but not what only this phone knows', async () => {
  const updated_at = '2024-03-05 08:00:00.000000'
  setLoginUserId(7)
  const mine = await updateUser(DbUser.fromJson({ user_id: 7, user_name: '小明', updated_at }))
  await Object.assign(mine, { remark: '爸爸', membershipCardString: '{"id":1}' }).save({ isSync: false })
  // On a row in step the order of the two doesn't matter. If 明明 is taken first, 没变 is older by a
  // day and dropped; if 没变 comes first, its equal updated_at lets it in and 明明 then replaces it.
  const answers = await Promise.all([
    updateUser(DbUser.fromJson({ user_id: 7, user_name: '明明', updated_at: '2024-03-06 08:00:00.000000' })),
    updateUser(DbUser.fromJson({ user_id: 7, user_name: '没变', updated_at })),
  ])
  expect(answers).toEqual([mine, mine])
  expect(getLoginUser()).toBe(mine)
  expect(mine).toMatchObject({ userName: '明明', remark: '爸爸', membershipCardString: '{"id":1}' })
  expect(await dbUsers.where().count()).toBe(1)
})

test('what others may know of a user leaves what he himself has here, until he is back', async () => {
  const [attribute, updated_at] = ['{"city":"杭州","dateOfBirth":"1990-01-01 00:00:00"}', '2024-03-05 08:00:00.000000']
  const whole = { user_id: 7, user_name: '小明', attribute, updated_at }
  const known = { ...whole, attribute: '{"city":"杭州"}' }
  const come = async (userId: number | undefined, json: object) => {
    setLoginUserId(userId)
    return updateUser(DbUser.fromJson({ ...json }))
  }
  await come(undefined, whole)
  await come(8, known)
  // It has the same updated_at as the stored row. Only a smaller one counts as older, so it is
  // taken and the date of birth is there again.
  const mine = await come(undefined, whole)
  expect(mine.getDateOfBirth()).toContain('1990')

  setLoginUserId(7)
  await Object.assign(mine, { userName: '明明' }).save()
  // The row has a change that was not sent and user 8 sees only a part, so even a newer updated_at
  // changes nothing.
  await come(8, { ...known, updated_at: '2024-03-06 08:00:00.000000' })
  expect(mine).toMatchObject({ userName: '明明', attribute, isSync: false })
})

test('the card follows the server, stays where it is silent, and stored alone changes nothing that goes up', async () => {
  const come = (json: object) => updateUser(DbUser.fromJson({ user_id: 7, ...json }))
  const mine = await come({ updated_at: '2024-03-05 08:00:00.000000', membership_card: { name: '叶叶初见', level: 3.0 } })
  await come({ updated_at: '2024-03-06 08:00:00.000000' })
  expect(mine.getMembershipCard()).toMatchObject({ name: '叶叶初见', level: 3 })
  // The progress is 30 / 120 = 0.25, and isSync stays true.
  await mine.updateMembershipCardUpdateTime(MembershipCard.fromJson({ level: 4, current_points: 30, next_level_points: 120 }))
  expect([mine.getMembershipCard().getExpProgress(), mine.isSync]).toEqual([0.25, true])
  mine.membershipCardString = 'broken'
  expect(mine.getMembershipCard()).toMatchObject({ name: '叶事不懂', shownLevel: 1 })
})
