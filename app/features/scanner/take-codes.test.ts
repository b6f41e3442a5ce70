/*
 * Checks what becomes of a scanned text: unknown ones end in a single notice, while one that is
 * bound to a record opens it. Store and mirrors are opened anew before each test, and the record's
 * page is replaced by a mock.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { DbAppsCalendar } from '#app/data/calendar/db-apps-calendar.ts'
import { dbCreateAppCalendar } from '#app/data/calendar/db-calendar-user-index.ts'
import { DbMenstruation } from '#app/data/menstruation/db-menstruation.ts'
import { openRecord } from '#app/features/records/index.ts'
import { notices } from '#app/kit/feedback/snackbar.ts'
import { openLocalStore } from '#app/store/local-store.ts'
import { openMirrors } from '#app/store/mirror.ts'
import { takeCodes } from './take-codes.ts'

vi.mock('#app/features/records/index.ts', () => ({ openRecord: vi.fn() }))

beforeEach(async () => {
  notices.length = 0
  vi.clearAllMocks()
  await openLocalStore()
  await openMirrors()
})

// 'qr_login' lacks the part after the dash and '1-2-3' has one too many. 'constructor-1' has the
// right form, but a Map, unlike a plain object, knows no such key.
test.each(['https://family.example', 'constructor-1', 'qr_login', '3-', '1-2-3'])('%s says nothing to the app', async (text) => {
  await takeCodes([text], {}, () => {})
  expect(notices.map(({ message }) => message)).toEqual(['无法识别扫描内容'])
})

test.each(['6901234567892', '12-3456'])('%s, which is bound to a record, opens it in place of the scanner', async (code) => {
  await dbCreateAppCalendar(DbAppsCalendar.of({ uuid: 7 }))
  const record = DbMenstruation.of({ calendarUuid: 7 })
  record.bindTag(code)
  await record.save()
  const leave = vi.fn()
  await takeCodes([code], {}, leave)
  // The scanner has to close exactly once, without waiting for the record's page.
  expect(leave).toHaveBeenCalledOnce()
  expect(openRecord).toHaveBeenCalledExactlyOnceWith(record)
})
