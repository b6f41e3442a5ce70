/*
 * Marks days through `markDays` and reads them back through `cycleOf`, so the stored rows, their
 * mirror and the calculation are tested together. The store is opened before the mirror that shows
 * its rows.
 */
import { beforeEach, expect, test } from 'vitest'
import { openLocalStore } from '#app/store/local-store.ts'
import { DbAppsCalendar } from '#app/data/calendar/db-apps-calendar.ts'
import { cycleOf } from './cycle-of.ts'
import { DbMenstruationCalendar, dbMenstruationCalendars, periodMarkers } from './db-menstruation-calendar.ts'
import { markDays, type DayMarks } from './mark-days.ts'

const calendar = DbAppsCalendar.of({ uuid: 5 })
const day = '2026-05-20'
const mark = (...marks: DayMarks[]) => markDays({ calendarUuid: 5, calendarId: 50, userId: 2, marks })
const marked = () => {
  // The rest of the cycle is left out, since its `today` comes from the clock.
  const { starts, ends } = cycleOf(calendar)
  return { starts, ends }
}

beforeEach(async () => {
  await openLocalStore()
  await periodMarkers.open()
})

test('a day without marks is deleted for everybody, and comes back in the same row', async () => {
  await mark({ day, isStart: true }, { day, isEnd: true })
  await mark({ day, isStart: false })
  expect(marked()).toEqual({ starts: [], ends: [day] })
  await mark({ day, isEnd: false })
  const [row] = periodMarkers.all
  expect(row).toMatchObject({ isDelete: true, isSync: false, date: `${day} 00:00:00.000000`, calendarId: 50, userId: 2 })
  expect(marked()).toEqual({ starts: [], ends: [] })
  await mark({ day, isStart: true })
  // The deleted row is taken up again, so there is still just one.
  expect(periodMarkers.all).toEqual([row])
  expect(marked()).toEqual({ starts: [day], ends: [] })
})

test('two members mark one day apart: it counts once, and is cleared as a whole', async () => {
  const rows = [{ isStart: true }, { isStart: true, isEnd: true }]
  // Saved directly, because `markDays` would have put the second mark into the first row.
  for (const flags of rows) await DbMenstruationCalendar.of({ calendarUuid: 5, date: `${day} 00:00:00.000000`, ...flags }).save()
  expect(marked()).toEqual({ starts: [day], ends: [day] })
  await mark({ day, isStart: false })
  expect(marked()).toEqual({ starts: [], ends: [day] })
  // Both rows lost their start; only the one without an end had nothing left and was deleted.
  expect(await dbMenstruationCalendars.where({ isDelete: true }).count()).toBe(1)
})
