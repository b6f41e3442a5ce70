/*
 * Writes voice records either into the calendar that the user already has or into a child's
 * calendar made for him here. Both ways first open the database and find his first calendar, then
 * share one routine that spreads the records over days and saves them in portions. That routine
 * takes the ids of whichever calendar it is given.
 */
import { generateUniqueId2 } from '#app/base/ids.ts'
import { temporalReady } from '#app/base/temporal.ts'
import { add, now } from '#app/base/time.ts'
import { DbAppsCalendar, dbAppsCalendars } from '#app/data/calendar/db-apps-calendar.ts'
import { DbCalendarUserIndex } from '#app/data/calendar/db-calendar-user-index.ts'
import { DbMenstruation } from '#app/data/menstruation/db-menstruation.ts'
import { VoiceRecordContext } from '#app/data/menstruation/voice-record-context.ts'
import { openDatabase } from '#app/shell/open-database.ts'
import { saveAll } from '#app/store/row.ts'

const portion = 500
const formName = 'voice_record'

/** Writes synced records into the logged-in user's calendar, ten for each day, today first. */
export async function fillDiary(count: number) {
  await temporalReady
  await openDatabase(() => {})
  await fill((await dbAppsCalendars.where().first())!, count)
}

/** The same in the calendar of a child that he gets. */
export async function fillChild(count: number) {
  await temporalReady
  await openDatabase(() => {})
  const { userId } = (await dbAppsCalendars.where().first())!
  const [uuid, remoteId] = [generateUniqueId2(), 1_000_000]
  const child = DbAppsCalendar.of({ uuid, remoteId, userId, style: 'childrenCalendar', isSync: true })
  const place = DbCalendarUserIndex.of({ uuid: uuid + 1, remoteId, userId, calendarUuid: uuid, isSync: true })
  // The calendar and the row that ties it to the user are stored before the records that point to
  // it.
  await saveAll([child, place], { isSync: false })
  await fill(child, count)
}

async function fill(calendar: DbAppsCalendar, count: number) {
  const newRecord = (index: number) => {
    // Indexes 0 to 9 are today, 10 to 19 yesterday; 1,000 records reach back over 100 days.
    const date = add(now(), { days: -Math.floor(index / 10) })
    const place = { calendarUuid: calendar.uuid, calendarId: calendar.remoteId ?? 0 }
    const record = DbMenstruation.of({ ...place, uuid: generateUniqueId2(), remoteId: index + 1, date, formName, isSync: true })
    record.setContext(VoiceRecordContext.of({ say: `宝宝今天喝了 ${index} 毫升牛奶` }), { key: formName })
    return record
  }
  for (let first = 0; first < count; first += portion) {
    // The last portion may be shorter: of 1,100 records it holds 100.
    const length = Math.min(portion, count - first)
    await saveAll(Array.from({ length }, (_, index) => newRecord(first + index)), { isSync: false, silent: true })
  }
}
