/*
 * Covers the task lists: what each named list selects, what makes up a day, and how lists are made
 * and names reserved. Each test runs at a fixed time as user 2 on a freshly opened store, and the
 * real clock is put back afterwards, since the clock is shared state.
 */
import { afterEach, beforeEach, expect, test } from 'vitest'
import { setClock } from '#app/base/clock.ts'
import { setLoginUserId } from '#app/base/login.ts'
import { ManualClock } from '#app/base/manual-clock.ts'
import { timeZero } from '#app/base/time.ts'
import { DbAppsCalendar } from '#app/data/calendar/db-apps-calendar.ts'
import { DbCalendarEvent } from '#app/data/events/db-calendar-event.ts'
import { dbTags } from '#app/data/tag/db-tags.ts'
import { openLocalStore } from '#app/store/local-store.ts'
import { openMirrors } from '#app/store/mirror.ts'
import { saveAll } from '#app/store/row.ts'
import { addList, isListNameTaken, loadSystemTag, tasksOfList, tasksOfToday } from './task-lists.ts'

const home = DbAppsCalendar.of({ uuid: 1, remoteId: 10 })

beforeEach(async () => {
  setClock(new ManualClock('2026-05-06T10:00'))
  setLoginUserId(2)
  await openLocalStore()
  await openMirrors()
})
afterEach(() => setClock())

/**
 * An undeleted task of calendar 1 unless the values say otherwise, so each case below names only
 * what sets it apart.
 */
const task = (title: string, values: Partial<DbCalendarEvent> = {}) =>
  DbCalendarEvent.of({ title, calendarUuid: 1, eventType: ['task'], ...values })

test('each list has its tasks, the highest and last changed first', async () => {
  await saveAll([
    task('浇花', { tags: ['家里的事'], isMajor: false }),
    task('交物业费', { deadTime: '2026-05-09 00:00:00.000000', isMajor: true, sort: 3 }),
    task('每天吃药', { deadTime: timeZero, status: 1 }),
    task('扔掉的', { isDelete: true, isMajor: true }),
    task('别人家的', { calendarUuid: 7, tags: ['家里的事'] }),
    task('不是任务', { eventType: ['notes'], tags: ['家里的事'] }),
  ])
  const titles = (name: string) => tasksOfList({ calendarUuid: 1, name }).values('title')
  // Sort 3 puts 交物业费 on top; the other two follow with the later one first. The deleted task, the
  // one of calendar 7 and the note are in no list here.
  expect(await titles('全部')).toEqual(['交物业费', '每天吃药', '浇花'])
  expect(await titles('重要')).toEqual(['交物业费'])
  // A deadline of timeZero counts as none, so 每天吃药 isn't planned.
  expect(await titles('计划内')).toEqual(['交物业费'])
  expect(await titles('已完成')).toEqual(['每天吃药'])
  expect(await titles('家里的事')).toEqual(['浇花'])
})

test('a day has what was put into it and what falls on it, in all of the user\'s calendars', async () => {
  await saveAll([
    task('今晚到期', { deadTime: '2026-05-06 23:59:59.999000' }),
    task('午夜之后', { eventTime: '2026-05-07 00:00:00.000000' }),
    task('自己选的', { myToDay: true, status: 1, calendarUuid: 5 }),
    task('早上提醒', { eventTime: '2026-05-06 08:00:00.000000' }),
    task('别人的', { myToDay: true, calendarUuid: 9 }),
  ])
  // With the clock on 6 May, a deadline just before midnight is in and an event at 00:00 on the
  // 7th is out. 自己选的 has no time and is even done, but was put into the day by hand. Calendar 9
  // wasn't asked for.
  expect(await tasksOfToday([1, 5]).values('title')).toEqual(['今晚到期', '自己选的', '早上提醒'])
})

test('a calendar\'s own lists are made once, and their names are never free', async () => {
  // No tag exists yet: the first two names are taken because they are reserved, while 购物 stays
  // free until its list is added.
  expect(['重要', '其他', '购物'].map((name) => isListNameTaken(home, name))).toEqual([true, true, false])
  // Both calls start before either has finished, and must still end with the very same tag object.
  const [one, other] = await Promise.all([loadSystemTag(home, '重要'), loadSystemTag(home, '重要')])
  expect(one).toBe(other)
  await addList(home, '购物', '@🛒')
  expect(isListNameTaken(home, '购物')).toBe(true)
  // One row for 重要 confirms that the two calls stored nothing twice. Only the calendar's own list
  // carries system_type.
  expect(await dbTags.where().pick('name', 'tagType', 'icon')).toEqual([
    { name: '重要', tagType: ['system_type', 'task'], icon: undefined },
    { name: '购物', tagType: ['task'], icon: '@🛒' },
  ])
})
