/*
 * Fills a phone with two accounts, a relative without one, and two calendars, then closes the
 * first account in three ways: at once, after an interruption, and through a log-out that finds
 * the account already noted as closed. Each way has to end in the same state, which left() reads
 * back from rows, files, settings and preferences.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { DbAppsCalendar, dbAppsCalendars } from '#app/data/calendar/db-apps-calendar.ts'
import { DbCalendarUserIndex } from '#app/data/calendar/db-calendar-user-index.ts'
import { DbMenstruation, dbMenstruations } from '#app/data/menstruation/db-menstruation.ts'
import { DbAccounts } from '#app/data/record/db-accounts.ts'
import { DbUser, dbUsers } from '#app/data/user/db-user.ts'
import { UserProvider } from '#app/link/http/user-provider.ts'
import { UserSession } from '#app/link/session/user-session.ts'
import { files } from '#app/platform/files.ts'
import { preferences } from '#app/platform/preferences.ts'
import { cacheGet, cacheSet } from '#app/store/db-cache.ts'
import { openLocalStore } from '#app/store/local-store.ts'
import { openMirrors } from '#app/store/mirror.ts'
import { saveAll } from '#app/store/row.ts'
import { closeAccount, leaveClosed } from './close-account.ts'
import { start } from './start.ts'

/**
 * Users 7 and 8 both have an account on this phone; 9 is known here only as a member of a
 * calendar.
 */
const [closing, other, relative] = [7, 8, 9]
/**
 * In calendar 70 nobody who remains on this phone has a place; 80 is also used by user 8, so it
 * has to survive.
 */
const [own, shared] = [70, 80]

/**
 * A record without remoteId hasn't reached the server, and that decides its fate in a calendar
 * that stays.
 */
const record = (title: string, userId: number, calendarUuid: number, remoteId?: number) =>
  DbMenstruation.of({ formName: title, userId, calendarUuid, remoteId })

beforeEach(async () => {
  await openLocalStore()
  await openMirrors()
  // User 8 has no place in 70 but has a record there, as if he had left the calendar before it was
  // sent.
  const places = [[closing, own], [relative, own], [closing, shared], [other, shared]] as const
  await saveAll([
    ...[closing, other].map((userId) => DbAccounts.of({ userId })),
    ...[closing, other, relative].map((userId) => DbUser.of({ userId })),
    ...[own, shared].map((uuid) => DbAppsCalendar.of({ uuid, userId: closing, remoteId: uuid })),
    ...places.map(([userId, calendarUuid]) => DbCalendarUserIndex.of({ userId, calendarUuid, remoteId: userId + calendarUuid })),
    record('own', closing, own, 1),
    record('a relative’s', relative, own, 2),
    record('shared', closing, shared, 3),
    record('never shared', closing, shared),
    record('unsent by the other', other, shared),
    record('unsent by the other, who has left', other, own),
  ])
  // The user's number is part of the file's name and ends the preference's name; by these
  // forgetUser tells whose they are.
  for (const userId of [closing, other]) {
    await files.write(`Nimbra/Photo/${userId}-57.jpg`, new Blob(['a photo']))
    await cacheSet('isZenMode', true, { userId })
    await preferences.set(`guid__${userId}`, false)
  }
  UserSession.instance.set({ userId: closing, sessionId: 'session', userInfo: new DbUser() })
})

/**
 * The refusal comes from reading the reply, not from the request. As a function, it rejects only
 * when closeAccount reads it.
 */
const answer = (responseMessage: () => Promise<unknown>) =>
  vi.spyOn(UserProvider.instance, 'deleteAccount').mockResolvedValue({ responseMessage } as never)

const left = async () => ({
  records: (await dbMenstruations.where().values('formName')).sort(),
  calendars: await dbAppsCalendars.where().values('uuid'),
  users: await dbUsers.where().values('userId'),
  files: files.names(),
  settings: await Promise.all([closing, other].map((userId) => cacheGet('isZenMode', undefined, { userId }))),
  guides: [closing, other].map((userId) => preferences.flag(`guid__${userId}`)),
})

/**
 * In calendar 80 user 7 loses just "never shared", as the server has the other record for all
 * members. Calendar 70 goes with the records of 7 and 9, but not with that of 8, who has an
 * account here. User 9 goes too, having no place in a calendar that stays.
 */
const afterwards = {
  records: ['shared', 'unsent by the other', 'unsent by the other, who has left'],
  calendars: [shared],
  users: [other],
  files: ['Nimbra/Photo/8-57.jpg'],
  settings: [undefined, true],
  guides: [undefined, false],
}

test('a closed account leaves nothing here but what others on this phone wrote or share', async () => {
  answer(async () => ({ result: true }))
  await closeAccount()
  expect(UserSession.instance.isLogin).toBe(false)
  expect(await left()).toEqual(afterwards)
})

test('a refusal changes nothing; a phone that dies after the consent goes on at its next start', async () => {
  const before = await left()
  answer(() => Promise.reject(new Error('只能注销自己的账户')))
  await expect(closeAccount()).rejects.toThrow('只能注销自己的账户')
  // The consent is awaited before anything is noted or removed, so a refusal leaves even the
  // session as it was.
  expect([await left(), UserSession.instance.isLogin]).toEqual([before, true])

  answer(async () => ({ result: true }))
  // The log-out fails after the account was noted as closed and before any row is removed. The
  // note stays, and leaveClosed can begin again from it.
  vi.spyOn(UserSession.instance, 'logout').mockRejectedValueOnce(new Error('The phone has died'))
  await expect(closeAccount()).rejects.toThrow()
  await leaveClosed()
  expect(await left()).toEqual(afterwards)
})

test('what is here of an account that was closed on another phone goes with the log-out', async () => {
  // Nothing is noted yet, so this only starts listening for the log-out.
  await start()
  await preferences.set('closed_account', closing)
  await UserSession.instance.logout()
  // The listener does the cleaning, so the test asks again until it is through.
  await vi.waitFor(async () => expect(await left()).toEqual(afterwards))
})
