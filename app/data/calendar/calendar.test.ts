/*
 * Tests the age titles of the baby card, the names under which members see calendars, and the
 * settings kept in a calendar's attribute text. Each test starts with user 7 logged in, a clock
 * set by hand and the mirrors opened. A second store on the same local data plays the part of
 * another writer.
 */
import { beforeEach, expect, test } from 'vitest'
import { setClock } from '#app/base/clock.ts'
import { setLoginUserId } from '#app/base/login.ts'
import { ManualClock } from '#app/base/manual-clock.ts'
import { openMirrors } from '#app/store/mirror.ts'
import { openLocalStore } from '#app/store/local-store.ts'
import { Store } from '#app/store/store.ts'
import { DbUser } from '#app/data/user/db-user.ts'
import { AppsCalendarBabyCard } from './baby-card.ts'
import { DbAppsCalendar, dbAppsCalendars } from './db-apps-calendar.ts'
import { dbCreateAppCalendar, members } from './db-calendar-user-index.ts'

let worker: Store

beforeEach(async () => {
  setClock(new ManualClock('2024-03-05T08:09:10'))
  setLoginUserId(7)
  const { local } = await openLocalStore()
  await openMirrors()
  worker = new Store(local.connect(), 'sync')
  await worker.open()
})

// Rows without a third value are read on 2024-03-05. A child of 2023-04-30 completes ten months on
// February 29, the last day of that month, and five days follow. A birthday on February 29 falls
// on March 1 in a common year, so February 28 still shows 11 months and 30 days.
test.each([
  ['2024-03-05', '恭喜新生！宝宝降临！🎉👶'],
  ['2024-02-28', '出生第6天'],
  ['2023-05-05', '10个月零0天'],
  ['2023-04-30', '10个月零5天'],
  ['2023-03-05', '今天是宝宝1岁生日'],
  ['2022-02-24', '2岁10天'],
  ['2022-04-30', '1岁10个月5天'],
  ['2024-02-29', '今天是宝宝1岁生日', '2025-03-01'],
  ['2024-02-29', '11个月零30天', '2025-02-28'],
])('a child born on %s: %s', (day, title, today = '2024-03-05') => {
  setClock(new ManualClock(`${today}T12:00`))
  expect(AppsCalendarBabyCard.of({ babyBirthday: `${day} 00:00:00.000000` }).getBirthdayTitle()).toBe(title)
})

test('what was written on the day of birth stands under its greeting, whenever it is read', () => {
  setClock(new ManualClock('2024-03-05T12:00'))
  const card = AppsCalendarBabyCard.of({ babyBirthday: '2024-02-28 09:26:00.000000' })
  // Midnight lies before the birth at 09:26, yet the greeting appears because whole days are
  // compared.
  expect(card.getBirthdayTitle({ now: '2024-02-28 00:00:00.000000' })).toBe('恭喜新生！宝宝降临！🎉👶')
})

test('asking for the age of a child without a birthday stores none', () => {
  const card = new AppsCalendarBabyCard()
  // The age counts from the stand-by birthday 2011-08-01: 12 years to August 2023, 7 months to
  // March 1, then 4 days.
  expect(card.getBirthdayTitle()).toBe('12岁7个月4天')
  expect(card.babyBirthday).toBeUndefined()
})

test('a change of the child\'s card says nothing about the rest of it', () => {
  const calendar = DbAppsCalendar.of({ attribute: '{"AppsCalendarBabyCard":{"baby_name":"小满","weight":3.2}}' })
  calendar.changeBabyCard({ bloodType: 'AB型' })
  // The weight is no field of the card, and survives because the change is merged into the stored
  // map.
  expect(JSON.parse(calendar.attribute)).toEqual({
    AppsCalendarBabyCard: { baby_name: '小满', weight: 3.2, blood_type: 'AB型' },
  })
  expect(calendar.getBabyCard()).toMatchObject({ babyName: '小满', bloodType: 'AB型' })
})

test('a calendar made here is seen at once with its owner, and another member\'s new name arrives in it', async () => {
  const calendar = DbAppsCalendar.of({ roleName: '外公外婆', style: 'parentsCalendar' })
  const member = await dbCreateAppCalendar(calendar)
  expect(members.all).toEqual([member])
  expect(member.calendar).toBe(calendar)

  const [copy] = await worker.getMany(dbAppsCalendars, [calendar.localId])
  copy!.roleName = '姥姥家'
  await worker.save([copy!], { isSync: false })
  // The worker changed its own copy, and the change reaches the mirrored calendar only after a
  // while, hence the polling.
  await expect.poll(() => member.getRoleName()).toBe('姥姥家')

  // With another owner the member's remark decides, and an empty remark counts as one.
  calendar.userId = 8
  member.setAttr('remarkName', '')
  expect(member.getRoleName()).toBe('')
})

test('the private calendar of somebody else carries his name, not that of the user\'s own', async () => {
  const calendar = DbAppsCalendar.of({ roleName: '我的日历', style: 'privateCalendar' })
  const member = await dbCreateAppCalendar(calendar)
  await DbUser.of({ userId: 8, userName: '林晓' }).save()
  calendar.userId = 8
  expect(member.getRoleName()).toBe('林晓的日历')
})

test('the settings of a calendar without any have their defaults and are written as the server reads them', async () => {
  const calendar = DbAppsCalendar.fromJson({ uuid: 3, style: 'unknown' })
  expect([calendar.isAiEcho(), calendar.getStorageModel(), calendar.style]).toEqual([true, 'cloud', 'privateCalendar'])
  // Switching off also turns the reflections off; switching on again leaves them off.
  for (const isOn of [false, true]) calendar.setAiCategoryEnabled(isOn)
  calendar.setTargetValue(7, 5)
  // The target is written as 5.0, which only a comparison of the text can show.
  expect(calendar.toJson()).toMatchObject({ attribute: '{"aiCategory":true,"aiEcho":false,"target-7":5.0}' })
  expect(calendar.getTargetValue(7)).toBe(5)
  expect(() => DbAppsCalendar.fromJson({})).toThrow('uuid')
})
