/*
 * Runs the timeline controller over a local store on a clock moved by hand, and checks which texts
 * each day shows. The clock and the controller are made anew before each test and shared by the
 * helpers. Records come in either by a plain save, which the live queries notice, or by a silent
 * save with an event, which leaves the work to the controller's listeners. `shows` then moves the
 * clock on until the days hold the expected texts.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { shallowReactive } from 'vue'
import { setClock } from '#app/base/clock.ts'
import { eventBus } from '#app/base/events.ts'
import { ManualClock } from '#app/base/manual-clock.ts'
import { DbAppsCalendar } from '#app/data/calendar/db-apps-calendar.ts'
import { AddBigEventRecordLog, EventPinChangeMenstruation } from '#app/data/app-events/record-events.ts'
import { DbMenstruation } from '#app/data/menstruation/db-menstruation.ts'
import { VoiceRecordContext } from '#app/data/menstruation/voice-record-context.ts'
import { make } from '#app/kit/controller.ts'
import { lifecycle } from '#app/platform/lifecycle.ts'
import { cacheSet } from '#app/store/db-cache.ts'
import { openLocalStore } from '#app/store/local-store.ts'
import { openMirrors } from '#app/store/mirror.ts'
import { setObserve } from '#app/store/row.ts'
import { daysWithRecords } from './record-queries.ts'
import { TodayActivityListController } from './today-activity-list-controller.ts'

setObserve(shallowReactive)

const [yesterday, today, tomorrow] = ['2024-03-09', '2024-03-10', '2024-03-11'] as const
const hour = 3_600_000
let clock: ManualClock
let timeline: TodayActivityListController

beforeEach(async () => {
  // The clock must be set before the controller is made, because its `today` is read from
  // `currentDay()` during construction. At 20:00 there are four hours left to midnight.
  setClock((clock = new ManualClock(`${today}T20:00`)))
  await openLocalStore()
  await openMirrors()
  const calendar = DbAppsCalendar.of({ uuid: 7 })
  timeline = make(TodayActivityListController, { arguments: { calendar } })
})
afterEach(() => timeline.close())

/** As another phone wrote it long ago, and sync brings it now. */
async function arrive(say: string, time: string, values: Partial<DbMenstruation> = {}) {
  // A time of change far from the tested days, so neither a record's page nor its place can come
  // from it.
  const updatedAt = '2024-01-01 00:00:00.000000'
  const record = DbMenstruation.of({ formName: 'voice_record', calendarUuid: 7, date: `${time}:00.000000`, updatedAt, ...values })
  record.setContext(VoiceRecordContext.of({ say }), { key: record.formKey })
  await record.save({ isSync: false })
  return record
}

/**
 * Undefined for a day that the controller doesn't hold, so an expected [] also says that the day's
 * page is open.
 */
const textsOn = (day: string) => timeline.getDay(day)?.records.map(({ say }) => say)

async function shows(expected: Record<string, string[]>) {
  // A mismatch throws, and `waitFor` tries again. Each try moves the clock by a millisecond, and
  // all the days have to match within the same try.
  await vi.waitFor(async () => {
    await clock.advance(1)
    for (const [day, texts] of Object.entries(expected)) expect(textsOn(day)).toEqual(texts)
  })
}

test('a day shows what is written in words in its calendar, the latest first, whoever wrote it when', async () => {
  // Only the chosen day and today are kept, so yesterday must be chosen for both to be compared.
  timeline.selectedDay = yesterday
  await shows({ [today]: [], [yesterday]: [] })
  await arrive('早饭', `${today} 08:00`)
  const walk = await arrive('散步', `${today} 18:00`)
  await arrive('别家的', `${today} 12:00`, { calendarUuid: 8 })
  await arrive('', `${today} 12:00`, { formName: 'baby_sleep' })
  // It has the same `date` as the walk, so `-createdAt` decides: created in 2023, it stands below.
  await arrive('出门', `${today} 18:00`, { createdAt: '2023-12-31 00:00:00.000000' })
  await shows({ [today]: ['散步', '出门', '早饭'] })

  // One save has to reach two queries: the record leaves today's range and enters yesterday's.
  walk.date = `${yesterday} 18:00:00.000000`
  await walk.save({ isSync: false })
  await shows({ [today]: ['出门', '早饭'], [yesterday]: ['散步'] })
  await walk.delete()
  await shows({ [yesterday]: [] })
})

test('what has just been written is in its place before the database is asked again', async () => {
  await arrive('早饭', `${today} 08:00`)
  await arrive('晚饭', `${today} 18:00`)
  await shows({ [today]: ['晚饭', '早饭'] })
  for (const [say, calendarUuid, day] of [['午饭', 7, today], ['别家的', 8, today], ['昨天的', 7, yesterday]] as const) {
    const record = DbMenstruation.of({ formName: 'voice_record', calendarUuid, date: `${day} 12:00:00.000000` })
    record.setContext(VoiceRecordContext.of({ say }), { key: record.formKey })
    // A silent save doesn't wake the live queries, so only the event can bring the record into the
    // list.
    await record.save({ silent: true })
    eventBus.fire(new AddBigEventRecordLog(record))
  }
  // Expected without waiting. Noon goes behind the one later record, 18:00, and before 08:00; the
  // other two fail `isOfDay`, one by its calendar and one by its day.
  expect(textsOn(today)).toEqual(['晚饭', '午饭', '早饭'])
})

test('a pinned record stands above the day, and is back in it once it is unpinned', async () => {
  const record = await arrive('疫苗本在抽屉里', `${today} 08:00`)
  const pin = async (isTop: boolean) => {
    record.setTop(isTop)
    // Silent again: the pin event makes the pinned list and the open days read anew.
    await record.save({ silent: true })
    eventBus.fire(new EventPinChangeMenstruation(record))
  }
  await pin(true)
  await shows({ [today]: [] })
  expect(timeline.pinnedRecords).toEqual([record])
  await pin(false)
  await shows({ [today]: ['疫苗本在抽屉里'] })
  expect(timeline.pinnedRecords).toEqual([])
})

test('follow-up notes wait for the next day', async () => {
  const note = await arrive('后来好了', `${today} 19:00`)
  note.setParentUuid(1)
  await note.save()
  await shows({ [today]: [] })
  // From 20:00 this leads to 01:00 on the 11th. The constant `today` now names a past day, whose
  // query no longer leaves out notes.
  await clock.advance(5 * hour)
  timeline.selectedDay = today
  await shows({ [today]: ['后来好了'], [tomorrow]: [] })
})

test('midnight turns the page under the eyes of the reader, but leaves another day alone', async () => {
  await clock.advance(5 * hour)
  expect(timeline.selectedDay).toBe(tomorrow)
  // The second midnight finds the reader on a day that isn't today, so `today` moves on to the
  // 12th and the choice stays.
  timeline.selectedDay = yesterday
  await clock.advance(24 * hour)
  expect(timeline).toMatchObject({ selectedDay: yesterday, today: '2024-03-12' })
  // No socket is held at the pause, so the controller counts as having been away and goes to today
  // when resumed.
  lifecycle.set('paused')
  lifecycle.set('resumed')
  expect(timeline.selectedDay).toBe('2024-03-12')
})

test('for those who go to bed late the day ends later', async () => {
  // Only the time of day matters here: each page now runs from 04:00 to 04:00. So 02:30 on the
  // 11th belongs to the 10th, 04:00 on the 10th opens that day, and 03:00 still belongs to the
  // 9th.
  await cacheSet('endOfDayTime', '2024-01-01T04:00:00.000')
  await arrive('还没睡', `${tomorrow} 02:30`)
  await arrive('刚醒', `${today} 04:00`)
  await arrive('昨晚', `${today} 03:00`)
  // It is 03:00 on the 11th, an hour before the day ends; two more hours lead past 04:00.
  await clock.advance(7 * hour)
  expect(timeline.selectedDay).toBe(today)
  timeline.selectedDay = yesterday
  await shows({ [today]: ['还没睡', '刚醒'], [yesterday]: ['昨晚'] })
  const mark = vi.fn()
  const stop = daysWithRecords(timeline.calendar!, today, mark)
  await vi.waitFor(() => expect(mark).toHaveBeenCalledWith(expect.toSatisfy((days: string[]) => days.sort().join() === `${yesterday},${today}`)))
  stop()
  timeline.selectedDay = today
  await clock.advance(2 * hour)
  expect(timeline.selectedDay).toBe(tomorrow)
})

test('of many days only the last one and today stay', async () => {
  // Parsing and printing are both in UTC, so no time zone shifts a date. The list runs backwards
  // from 2024-03-10 to 2024-01-31.
  const days = Array.from({ length: 40 }, (_, back) => new Date(Date.parse(today) - back * 24 * hour).toISOString().slice(0, 10))
  // Nothing waits between the choices. An `openDays` that finds another day chosen by the time its
  // records are there clears nothing; the last one drops all but its day and today.
  for (const day of days) timeline.selectedDay = day
  await shows({ [days.at(-1)!]: [] })
  expect(days.filter((day) => timeline.getDay(day))).toEqual([today, days.at(-1)])
})
