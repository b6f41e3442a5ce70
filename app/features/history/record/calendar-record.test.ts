import { afterEach, expect, test, vi } from 'vitest'
import { setClock } from '#app/base/clock.ts'
import { setLoginUserId } from '#app/base/login.ts'
import { ManualClock } from '#app/base/manual-clock.ts'
import { DbAppsCalendar } from '#app/data/calendar/db-apps-calendar.ts'
import { DbCalendarUserIndex } from '#app/data/calendar/db-calendar-user-index.ts'
import { make } from '#app/kit/controller.ts'
import { openLocalStore } from '#app/store/local-store.ts'
import { openMirrors } from '#app/store/mirror.ts'
import { saveAll } from '#app/store/row.ts'
import { CalendarRecordController } from './calendar-record-controller.ts'

vi.hoisted(() => vi.stubGlobal('matchMedia', () => new EventTarget()))
afterEach(() => setClock())

test('a page of today that was left open in the evening is that of the new day in the morning; another day stays', async () => {
  const clock = new ManualClock('2026-12-31T22:10')
  setClock(clock)
  setLoginUserId(2)
  await openLocalStore()
  await openMirrors()
  const home = DbCalendarUserIndex.of({ calendarUuid: 1, userId: 2, uuid: 11 })
  await saveAll([DbAppsCalendar.of({ uuid: 1 }), home])
  const pages = [1, 2].map(() => make(CalendarRecordController, { arguments: { current: home } }))
  pages[1]!.days.pick('2026-12-24')
  await clock.advance(8 * 3600_000)
  expect(pages.map(({ days }) => days.value)).toEqual(['2027-01-01', '2026-12-24'])
  for (const page of pages) page.close()
})
