/*
 * Checks which records an export offers: from a child's calendar only that calendar's own, from
 * the user's main calendar those of both.
 */
import { expect, test } from 'vitest'
import { setLoginUserId } from '#app/base/login.ts'
import { now } from '#app/base/time.ts'
import { DbAppsCalendar } from '#app/data/calendar/db-apps-calendar.ts'
import { DbCalendarUserIndex } from '#app/data/calendar/db-calendar-user-index.ts'
import { DbMenstruation } from '#app/data/menstruation/db-menstruation.ts'
import { make } from '#app/kit/controller.ts'
import { openLocalStore } from '#app/store/local-store.ts'
import { openMirrors } from '#app/store/mirror.ts'
import { saveAll } from '#app/store/row.ts'
import { PdfExportCreatorController } from './pdf-export-creator-controller.ts'

test('the document of a child offers nothing of its mother\'s diary, hers offers both', async () => {
  setLoginUserId(2)
  await openLocalStore()
  await openMirrors()
  // Each index and its calendar share a number, 1 for the user's own and 5 for the child's, so the
  // expected lists read as calendars.
  const [own, child] = [1, 5].map((uuid) => DbCalendarUserIndex.of({ uuid, userId: 2, calendarUuid: uuid }))
  // Dated now, to fall into the current month, which is the range the controller starts with.
  const spoken = (calendarUuid: number) => DbMenstruation.of({ calendarUuid, recordType: ['voice_record'], date: now() })
  await saveAll([
    ...[own!, child!],
    DbAppsCalendar.of({ uuid: 1, userId: 2, style: 'privateCalendar', isCanDelete: false }),
    DbAppsCalendar.of({ uuid: 5, userId: 2, style: 'childrenCalendar' }),
    ...[spoken(1), spoken(5)],
  ])
  const offered = async (current?: DbCalendarUserIndex) => {
    const controller = make(PdfExportCreatorController, { arguments: { current } })
    // Selects everything it finds, so `selected` is the whole offer as long as nothing is toggled.
    await controller.applyFilters()
    controller.close()
    return controller.selected.map(({ calendarUuid }) => calendarUuid)
  }
  expect([await offered(child), await offered(own)]).toEqual([[5], [1, 5]])
})
