/*
 * Checks calendar events on their way from JSON into the local store and back, then their steps
 * and their countdown titles. The first three tests open a store before they save or query, and
 * the last group needs only the clock. Login and clock are shared state: user 2 is set before each
 * test, and the clock is set anew after each.
 */
import { mkdtempSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, beforeEach, describe, expect, test } from 'vitest'
import { setClock } from '#app/base/clock.ts'
import { setLoginUserId } from '#app/base/login.ts'
import { ManualClock } from '#app/base/manual-clock.ts'
import { openLocalStore } from '#app/store/local-store.ts'
import { NodeEngine } from '#app/store/node-engine.ts'
import { saveAll } from '#app/store/row.ts'
import { DbCalendarEvent, dbCalendarEvents } from './db-calendar-event.ts'
import { RepeatAttribute } from './repeat/repeat-attribute.ts'
import { addChildren, getChildren, removeChildren } from './steps.ts'

/**
 * `attribute` is JSON inside a string, and its key `later` is one that `RepeatAttribute` doesn't
 * read.
 */
const json = {
  uuid: 7, id: 70, sort: 3, title: '外婆生日', event_time: '1958-03-15 09:00:00', calendar_uuid: 5, user_id: 2,
  event_type: ['countdownDays', 'notes'], tags: ['家里的事'], children: [8, 9], remark: '[{"insert":"蛋糕\\n"}]',
  repeat_unit: 'year', location: { lat: 0, lng: 0 }, is_sync: true, theme_uuids: ['countdown'],
  attribute: '{"cardType":"birthday","repeatInterval":{"unit":"year","close_remind":false},"later":1}',
}

beforeEach(() => setLoginUserId(2))
afterEach(() => setClock())

test('an event travels and is stored whole, and is found by its words', async () => {
  await openLocalStore()
  const event = DbCalendarEvent.fromJson(json)
  event.setRepeatAttribute(RepeatAttribute.of({ unit: 'year', eventTime: '1958-03-15 09:00:00.000000' }))
  await event.save()
  expect(DbCalendarEvent.fromJson(event.toJson()).toJson()).toEqual(event.toJson())
  // Setting the rule rewrites `attribute`, so only the survival of the unknown key is checked; the
  // saved change also turns `is_sync` from true to false.
  expect(event.toJson()).toMatchObject({ ...json, attribute: expect.stringContaining('"later":1'), is_sync: false })
  // The character occurs only in the remark, so this fails if just title and tags are indexed.
  // `toBe` demands the very same object, not an equal copy.
  expect(await dbCalendarEvents.where(({ words }) => words.has('糕')).first()).toBe(event)
})

test('rows that were carried as JSON keep everything when the class gets its columns', async () => {
  const path = join(mkdtempSync(join(tmpdir(), 'events-')), 'data')
  const engine = new NodeEngine(path)
  engine.run('CREATE TABLE "DbCalendarEvent" ("localId" INTEGER PRIMARY KEY, "uuid" INTEGER, "updatedAt" TEXT, "wire" TEXT)')
  engine.run('INSERT INTO "DbCalendarEvent" VALUES (1, 7, ?, ?)', ['2026-05-01 08:00:00.000000', JSON.stringify(json)])
  // The store opens the same path next, so this connection has to be finished first.
  engine.close()
  await openLocalStore(path)
  const [event] = await dbCalendarEvents.where().find()
  // Nothing was edited here, so `attribute` must come back letter for letter and `is_sync` stays
  // true.
  expect(event!.toJson()).toMatchObject({ ...json, updated_at: '2026-05-01 08:00:00.000000' })
  expect(await dbCalendarEvents.where(({ eventType }) => eventType.has('countdownDays')).count()).toBe(1)
})

test('steps belong to their task, in order, until they are deleted', async () => {
  await openLocalStore()
  // The unreadable child id must neither break the list nor show up among the steps.
  const task = DbCalendarEvent.of({ title: '搬家', calendarUuid: 5, formName: 'calendar_task', childUuids: ['no number'] })
  const steps = ['打包', '租车', '退房'].map((title) => DbCalendarEvent.of({ title }))
  for (const step of steps) addChildren(task, step)
  removeChildren(task, steps[1]!)
  // The removed step is saved as well, so its absence below comes from the removal and not from a
  // missing row.
  await saveAll([task, ...steps])
  expect(await getChildren(task)).toEqual([steps[0], steps[2]])
  expect(steps[0]).toMatchObject({ parentId: task.uuid, calendarUuid: 5, eventType: ['child_task'], userId: 2 })
})

describe('seen on 31 December 2026, 21:00', () => {
  beforeEach(() => setClock(new ManualClock('2026-12-31T21:00')))

  // Calendar days count, not spans of 24 hours: 20:00 tomorrow is 23 hours off and gives 1. A
  // birthday on 29 February falls on 1 March in 2027: 1 + 31 + 28 = 60 days.
  test.each([
    ['countdownDay', '2027-01-01 20:00', 1, '旅行还有'],
    ['countdownDay', '2026-12-31 08:00', 0, '旅行就是今天'],
    ['memorial', '2026-12-21 22:00', 10, '旅行已经过去'],
    ['birthday', '1958-01-01 09:00', 1, '旅行的生日还有'],
    ['birthday', '1958-12-31 09:00', 0, '旅行今天过生日'],
    ['birthday', '2024-02-29 09:00', 60, '旅行的生日还有'],
  ] as const)('%s of %s', (cardType, time, days, title) => {
    const event = DbCalendarEvent.of({ title: '旅行', eventTime: `${time}:00.000000` })
    event.setCountdownDaysCardType(cardType)
    expect([event.getCountdownDaysLeftDays(), event.getCountdownDaysTitle()]).toEqual([days, title])
  })
})
