/*
 * Runs TagsController on a local store with a clock that is moved by hand. Each test begins at
 * 15:00 on Wednesday 15 May 2024 with three notes under one topic, two in that week and one in
 * April. It then changes the range, the keywords or the time, and waits until the list shows the
 * expected dates.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { shallowReactive } from 'vue'
import { setClock } from '#app/base/clock.ts'
import { ManualClock } from '#app/base/manual-clock.ts'
import { DbAppsCalendar } from '#app/data/calendar/db-apps-calendar.ts'
import { DbCalendarUserIndex } from '#app/data/calendar/db-calendar-user-index.ts'
import { DbMenstruation } from '#app/data/menstruation/db-menstruation.ts'
import { DbTags } from '#app/data/tag/db-tags.ts'
import { TagTopic } from '#app/data/tag/tag-topic.ts'
import { month, rangeOf } from '#app/kit/charts/periods.ts'
import { make } from '#app/kit/controller.ts'
import { cacheSet } from '#app/store/db-cache.ts'
import { openLocalStore } from '#app/store/local-store.ts'
import { openMirrors } from '#app/store/mirror.ts'
import { saveAll, setObserve } from '#app/store/row.ts'
import { TagsController } from './tags-controller.ts'

setObserve(shallowReactive)

let clock: ManualClock
let controller: TagsController
let topic: DbTags

const choose = (...keywords: string[]) => topic.setAttrObj(Object.assign(new TagTopic(), { keywords }))

beforeEach(async () => {
  // The clock comes before the controller, which reads the current day as soon as it is
  // constructed.
  setClock((clock = new ManualClock('2024-05-15T15:00')))
  await openLocalStore()
  await openMirrors()
  topic = DbTags.of({ calendarUuid: 7, name: '运动', tagType: ['fixed'], uuid: 2301 })
  choose('跑步', '游泳')
  const note = (keyword: string, date: string) =>
    DbMenstruation.of({ calendarUuid: 7, formName: 'voice_record', keywords: [keyword], date: `2024-${date} 08:00:00.000000` })
  await saveAll([DbAppsCalendar.of({ uuid: 7 }), topic, note('跑步', '05-15'), note('游泳', '05-14'), note('跑步', '04-02')])
  const current = DbCalendarUserIndex.of({ calendarUuid: 7 })
  controller = make(TagsController, { arguments: { current, argv: topic } })
})
afterEach(() => controller.close())

/**
 * Compares month and day only, newest first, and tries again until the list has caught up: a
 * change reloads the records asynchronously.
 */
const days = (...expected: string[]) =>
  vi.waitFor(() => expect(controller.records!.rows.map(({ date }) => date!.slice(5, 10))).toEqual(expected))

test('a month that was turned to stays when its range is chosen again, and midnight moves only today', async () => {
  await days('05-15', '05-14')
  controller.setSelectedTimeRange('day')
  await days('05-15')
  // Ten hours after 15:00 it is 01:00 on 16 May, a day without notes, so the list empties.
  await clock.advance(10 * 3_600_000)
  await days()
  controller.setSelectedTimeRange('month')
  controller.setDateTimeRange(rangeOf(month, '2024-04-10'))
  controller.setSelectedTimeRange('month')
  await days('04-02')
  expect(controller.heat.dateRange).toEqual(rangeOf(month, '2024-04-10'))
})

test('a keyword that the topic has no more chooses nothing', async () => {
  controller.keywords.toggle('游泳')
  await days('05-14')
  // With 游泳 gone from the topic the choice is empty, and then all keywords count: 跑步 on 15 May.
  choose('跑步')
  await days('05-15')
  expect(controller.keywords.chosen).toEqual([])
})

test('a late night counts for the week of the evening before, in the list as on the heat map, also while it lasts', async () => {
  // With days ending at 04:00, the note of 13 May 01:00 belongs to Sunday 12 May and drops out,
  // while that of 20 May 01:00 belongs to Sunday 19 May and counts.
  await cacheSet('endOfDayTime', '2024-01-01T04:00:00.000')
  const late = (date: string) => DbMenstruation.of({ calendarUuid: 7, formName: 'voice_record', keywords: ['跑步'], date })
  await saveAll([late('2024-05-13 01:00:00.000000'), late('2024-05-20 01:00:00.000000')])
  controller.keywords.toggle('跑步')
  await days('05-20', '05-15')
  await vi.waitFor(() => expect(controller.heat.statistics?.totalCount).toBe(2))
  // Moves on to 20 May 01:00, which is still the evening of the 19th, so the week must not turn
  // yet.
  await clock.advance(4 * 86_400_000 + 10 * 3_600_000)
  await days('05-20', '05-15')
})
