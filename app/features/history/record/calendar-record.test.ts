/*
 * Checks two things about the history: which day an open page shows after midnight, and how an
 * entry's remark is listed. The first test runs whole controllers on a manual clock and a local
 * store; the second calls lineOf on rows that are never saved.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { setClock } from '#app/base/clock.ts'
import { setLoginUserId } from '#app/base/login.ts'
import { ManualClock } from '#app/base/manual-clock.ts'
import { DbApps } from '#app/data/apps/db-apps.ts'
import { DbAppsCalendar } from '#app/data/calendar/db-apps-calendar.ts'
import { DbCalendarUserIndex } from '#app/data/calendar/db-calendar-user-index.ts'
import { DbMenstruationAttributes } from '#app/data/menstruation/attributes.ts'
import { DbMenstruation } from '#app/data/menstruation/db-menstruation.ts'
import { make } from '#app/kit/controller.ts'
import { openLocalStore } from '#app/store/local-store.ts'
import { openMirrors } from '#app/store/mirror.ts'
import { saveAll } from '#app/store/row.ts'
import { lineOf } from '../day/calendar-logs-item.ts'
import { CalendarRecordController } from './calendar-record-controller.ts'

// Hoisting runs this ahead of the imports, so a module that asks for matchMedia while loading
// already finds it.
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
  // Both pages start on today, 31 December; the second is then moved to the 24th.
  const pages = [1, 2].map(() => make(CalendarRecordController, { arguments: { current: home } }))
  pages[1]!.days.pick('2026-12-24')
  // Eight hours after 22:10 it is 06:10 on 1 January.
  await clock.advance(8 * 3600_000)
  expect(pages.map(({ days }) => days.value)).toEqual(['2027-01-01', '2026-12-24'])
  for (const page of pages) page.close()
})

// With a title in the form, lineOf starts from no lines and adds the remark; the others start from
// getLines, where it may already stand.
test.each([
  ['baby_bottle', 'title'],
  ['baby_breast_feeding', undefined],
  ['baby_sleep', undefined],
])('what was remarked on an entry of %s is read there once', (formName, form_category) => {
  const record_form = { form_text_type: 'list', form_list: [{ form_text_type: 'number_input', from_identify: 'amount', form_category }] }
  const app = DbApps.of({ formName, options: JSON.stringify({ record_form }) })
  const record = DbMenstruation.of({ formName, dataString: '{"amount":"150"}' })
  record.setAttr(DbMenstruationAttributes.remark, '喝得很急')
  expect(lineOf(record, { app }).lines.filter(({ text }) => text === '喝得很急')).toHaveLength(1)
})
