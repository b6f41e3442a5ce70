/*
 * Runs a GrowthDataController on records saved to the local store and checks the series, label,
 * result and isMeasured it derives from them. Saved records arrive through a live query, so the
 * series is polled with vi.waitFor, while a target set on the calendar object is read at once. The
 * clock stands at 15 May 2024, which makes that day's record today's.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { setClock } from '#app/base/clock.ts'
import { ManualClock } from '#app/base/manual-clock.ts'
import { DbAppsCalendar } from '#app/data/calendar/db-apps-calendar.ts'
import { DbCalendarUserIndex } from '#app/data/calendar/db-calendar-user-index.ts'
import { DbMenstruation } from '#app/data/menstruation/db-menstruation.ts'
import { DbTags } from '#app/data/tag/db-tags.ts'
import { make } from '#app/kit/controller.ts'
import { openLocalStore } from '#app/store/local-store.ts'
import { openMirrors } from '#app/store/mirror.ts'
import { saveAll } from '#app/store/row.ts'
import { GrowthDataController } from './growth-data-controller.ts'

let calendar: DbAppsCalendar
let growth: GrowthDataController

beforeEach(async () => {
  setClock(new ManualClock('2024-05-15T15:00'))
  await openLocalStore()
  await openMirrors()
  calendar = DbAppsCalendar.of({ uuid: 7 })
  await saveAll([calendar, DbTags.of({ calendarUuid: 7, name: '体重' })])
  growth = follow('体重')
})
afterEach(() => growth.close())

const follow = (name: string) =>
  make(GrowthDataController, { arguments: { current: DbCalendarUserIndex.of({ calendarUuid: 7 }), argv: { name } } })

/**
 * The day goes into the date text as it is, so it needs two digits.
 */
function weighed(day: number, val: unknown, { unit = 'kg', val_type = 'num' } = {}) {
  const record = DbMenstruation.of({ calendarUuid: 7, keywords: ['体重'], date: `2024-05-${day} 08:00:00.000000` })
  record.setAttr('sharedQuantity', [{ shared_value_map: { 体重: { unit, val_type, val } } }])
  return record
}

const values = () => growth.series.map(({ value }) => value)

test('numbers in the latest unit follow their records; what is none is skipped', async () => {
  const latest = weighed(15, 65.5)
  // Saved out of order on purpose. The 13th holds no number and the 11th is typed as text, so both
  // drop out; the 14th is a number, but in another unit than the latest record.
  const others = [weighed(12, '66'), weighed(10, 67), weighed(13, '很重'), weighed(14, 132, { unit: '斤' }), weighed(11, '66', { val_type: 'text' })]
  await saveAll([latest, ...others])
  await vi.waitFor(() => expect(values()).toEqual([67, 66, 65.5]))
  expect(growth.latestLabel).toBe('今日体重')
  latest.setAttr('sharedQuantity', [{ shared_value_map: { 体重: { unit: 'kg', val_type: 'num', val: 64 } } }])
  await latest.save()
  await vi.waitFor(() => expect(values()).toEqual([67, 66, 64]))
  // With the 15th gone the 14th is the latest, so its unit now decides and the kg values drop out.
  await Object.assign(latest, { isDelete: true }).save()
  await vi.waitFor(() => expect(values()).toEqual([132]))
})

// Columns are first, target and latest. From 60 to 65 the amount is 5, the whole way, though 62 is
// only 2 along. A latest value above the target wins even when the way led down: 72 - 65 = 7.
test.each([
  [60, 65, 62, '已增加', 5],
  [70, 65, 64, '已减少', 5],
  [70, 65, 72, '已超越目标', 7],
  [65, 65, 65, '已达到目标', 0],
  [60, 65, 66, '已超越目标', 1],
])('from %d to %d, now %d: %s %d', async (first, target, latest, text, amount) => {
  await saveAll([weighed(10, first), weighed(14, latest)])
  await vi.waitFor(() => expect(values()).toHaveLength(2))
  expect(growth.result).toBeUndefined()
  calendar.setTargetValue('体重', target)
  expect(growth.result).toEqual({ text, amount })
})

test.each([
  ['a tag for numbers', '{}', ['num'], true],
  ['one with statistics of its own', '{"statistics":1}', ['num'], false],
  ['one for words', '{}', [], false],
])('%s: can be followed: %s', async (_, attribute, tagSupport, isMeasured) => {
  // Saved before the controller exists, because isMeasured is read without waiting and no record
  // adds to the series.
  await DbTags.of({ calendarUuid: 7, name: '喝水', attribute, tagSupport }).save()
  const water = follow('喝水')
  expect(water.isMeasured).toBe(isMeasured)
  water.close()
})

test('a number without a tag can be followed, as one in a private record', async () => {
  const water = follow('喝水')
  expect(water.isMeasured).toBe(false)
  const record = DbMenstruation.of({ calendarUuid: 7, keywords: ['喝水'], date: '2024-05-15 08:00:00.000000' })
  record.setAttr('sharedQuantity', [{ shared_value_map: { 喝水: { unit: '杯', val_type: 'num', val: 8 } } }])
  await record.save()
  await vi.waitFor(() => expect(water.isMeasured).toBe(true))
  calendar.setTargetValue('喝水', 10)
  // The single record is both first and latest, so the way is 10 - 8 = 2.
  expect(water.result).toEqual({ text: '已增加', amount: 2 })
  water.close()
})
