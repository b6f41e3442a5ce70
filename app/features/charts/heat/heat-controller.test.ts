/*
 * Runs HeatController against a local store and a clock that stands at 15:00 on 15 May 2024, a
 * Wednesday. Seven records under one tag are stored before each test: six within that week and one
 * on the 2nd, before it. Each test sets what is to be counted, lets count start the live query and
 * compares the statistics that arrive.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { setClock } from '#app/base/clock.ts'
import { ManualClock } from '#app/base/manual-clock.ts'
import { DbAppsCalendar } from '#app/data/calendar/db-apps-calendar.ts'
import { DbCalendarUserIndex } from '#app/data/calendar/db-calendar-user-index.ts'
import { DbMenstruation } from '#app/data/menstruation/db-menstruation.ts'
import { make } from '#app/kit/controller.ts'
import { cacheSet } from '#app/store/db-cache.ts'
import { openLocalStore } from '#app/store/local-store.ts'
import { openMirrors } from '#app/store/mirror.ts'
import { saveAll } from '#app/store/row.ts'
import { HeatController, HeatDimension } from './heat-controller.ts'

let heat: HeatController

beforeEach(async () => {
  // The clock is set before the controller is made, because the default dateRange, this week, is
  // worked out while its fields are initialised.
  setClock(new ManualClock('2024-05-15T15:00'))
  await openLocalStore()
  await openMirrors()
  await DbAppsCalendar.of({ uuid: 7 }).save()
  heat = make(HeatController, { arguments: { current: DbCalendarUserIndex.of({ calendarUuid: 7 }) } })
  heat.tags = ['散步']
  await saveAll(['15 08:10', '15 09:40', '15 12:40', '15 22:00', '14 23:59', '14 00:00', '02 07:00'].map(walk))
})
afterEach(() => heat.close())

/**
 * Only builds the record; it reaches the store through saveAll or its own save.
 */
const walk = (time: string) =>
  DbMenstruation.of({ formName: 'voice_record', calendarUuid: 7, keywords: ['散步'], date: `2024-05-${time}:00.000000` })

/**
 * updateHeatData empties statistics at once, so the wait can't be satisfied by figures from an
 * earlier count.
 */
async function count() {
  heat.updateHeatData()
  await vi.waitFor(() => expect(heat.statistics).toBeDefined())
  return heat.statistics!
}

test('hours are counted by twos; what is planned for later today is no last record', async () => {
  heat.dimension = HeatDimension.hour
  const { hourlyData, ...figures } = await count()
  expect(hourlyData).toEqual(
    new Map([
      ['2024-05-14', { hourCounts: new Map([[0, 1], [22, 1]]) }],
      ['2024-05-15', { hourCounts: new Map([[8, 2], [12, 1], [22, 1]]) }],
    ]),
  )
  // Up to 15:00 today has 08:10, 09:40 and 12:40, with gaps of 90 and 180 minutes, 135 on average.
  // The record at 22:00 is in totalCount but in neither of the last two figures.
  expect(figures).toMatchObject({
    totalCount: 6,
    lastRecordTime: '2024-05-15 12:40:00.000000',
    averageIntervalTime: 135,
    maxConsecutiveDays: 2,
  })
})

test('days are counted in the range or altogether, and again when one more comes', async () => {
  expect(await count()).toMatchObject({ totalCount: 6, lastRecordDate: '2024-05-15 12:40:00.000000' })
  heat.isAllTime = true
  expect((await count()).dailyCounts.get('2024-05-02')).toBe(1)
  // Nobody calls updateHeatData after this save; the live query has to notice the new row by
  // itself.
  await walk('02 08:00').save()
  await vi.waitFor(() => expect(heat.statistics!.dailyCounts.get('2024-05-02')).toBe(2))
})

test('a night counts for the day on whose page of the timeline it stands, also where a week begins', async () => {
  await cacheSet('endOfDayTime', '2024-01-01T04:00:00.000')
  await saveAll([walk('13 02:35'), walk('20 02:35')])
  const { dailyCounts } = await count()
  // With days ending at 04:00, 14 00:00 moves back to the 13th and 20 02:35 to the 19th, the last
  // day of the week. 13 02:35 moves to the 12th and falls out of the range.
  expect([...dailyCounts].sort()).toEqual([['2024-05-13', 1], ['2024-05-14', 1], ['2024-05-15', 4], ['2024-05-19', 1]])
})
