/*
 * Checks the two ways of putting tasks on days: the titles of the week view, computed without a
 * store, and the query behind the month calendar, run against saved tasks.
 */
import { afterEach, beforeEach, expect, test } from 'vitest'
import { setClock } from '#app/base/clock.ts'
import { setLoginUserId } from '#app/base/login.ts'
import { ManualClock } from '#app/base/manual-clock.ts'
import { timeZero } from '#app/base/time.ts'
import { DbCalendarEvent } from '#app/data/events/db-calendar-event.ts'
import { openLocalStore } from '#app/store/local-store.ts'
import { tasksBetween } from './task-days.ts'
import { sectionsFrom } from './task-week-controller.ts'

beforeEach(() => setLoginUserId(2))
afterEach(() => setClock())

// 8 June 2026 is a Monday, so only the eighth day lies beyond Sunday; 13 June is a Saturday, so
// everything after tomorrow does.
test.each([
  ['2026-06-08', '今日 明日 星期三 星期四 星期五 星期六 星期日 下周 星期一'],
  ['2026-06-13', '今日 明日 下周 星期一 下周 星期二 下周 星期三 下周 星期四 下周 星期五 下周 星期六'],
])('from %s the week reads %s', (first, titles) => {
  expect(sectionsFrom(first, []).map(({ title }) => title).join(' ')).toBe(titles)
})

// Any date on the day is enough; the day of writing counts only for a task with neither date, and
// `timeZero` is no date.
test.each<[string, Partial<DbCalendarEvent>, boolean]>([
  ['due at the end of the day', { deadTime: '2026-06-30 23:59:00.000000' }, true],
  ['due at the beginning of the next one', { deadTime: '2026-07-01 00:00:00.000000' }, false],
  ['taking place there, but due elsewhere', { eventTime: '2026-06-30 09:00:00.000000', deadTime: '2026-08-01 09:00:00.000000' }, true],
  ['written there, without a date', { createdAt: '2026-06-30 09:00:00.000000' }, true],
  ['written there, expressly without a deadline', { createdAt: '2026-06-30 09:00:00.000000', deadTime: timeZero }, true],
  ['written there, but due elsewhere', { createdAt: '2026-06-30 09:00:00.000000', deadTime: '2026-07-02 09:00:00.000000' }, false],
  ['deleted', { deadTime: '2026-06-30 09:00:00.000000', isDelete: true }, false],
])('a task %s: shown on the day is %s', async (_, values, isShown) => {
  // Now is months away from the day in question, so it can't be what puts a task there.
  setClock(new ManualClock('2026-01-01T10:00'))
  await openLocalStore()
  await DbCalendarEvent.of({ calendarUuid: 5, eventType: ['task'], ...values }).save()
  expect(await tasksBetween(5, '2026-06-30', '2026-06-30').count()).toBe(Number(isShown))
})
