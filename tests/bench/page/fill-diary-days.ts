/*
 * Moves the diary to the end of the calendar's topics and then writes one entry a day, going back
 * from today. The calendar must already be in the database; its new order is saved before the
 * first entry is written. Entries are built and saved portion by portion.
 */
import { writeJson } from '#app/base/json.ts'
import { generateUniqueId2 } from '#app/base/ids.ts'
import { temporalReady } from '#app/base/temporal.ts'
import { add, now } from '#app/base/time.ts'
import { dbAppsCalendars } from '#app/data/calendar/db-apps-calendar.ts'
import { DbMenstruation } from '#app/data/menstruation/db-menstruation.ts'
import { DuskLeafDiaryOpenaiResult } from '#app/data/menstruation/dusk-leaf-diary.ts'
import { changeThemePages } from '#app/data/tag/notes-pages.ts'
import { openDatabase } from '#app/shell/open-database.ts'
import { saveAll } from '#app/store/row.ts'

const portion = 500

/** Writes a synced entry for each day into the logged-in user's diary, which becomes the last topic of 光阴: nothing draws it beforehand. */
export async function fillDiaryDays(count: number) {
  await temporalReady
  await openDatabase(() => {})
  const calendar = (await dbAppsCalendars.where().first())!
  // The splice takes 日记 out before the push appends it: 日记, A, B becomes A, B, 日记. If it weren't
  // there, the index -1 would take out the last topic and put it back, changing nothing.
  changeThemePages(calendar, ({ userPages }) => userPages.push(...userPages.splice(userPages.indexOf('日记'), 1)))
  await calendar.save()
  const newEntry = (index: number) => {
    const place = { calendarUuid: calendar.uuid, calendarId: calendar.remoteId ?? 0, formName: 'calendar_journal' }
    const entry = DbMenstruation.of({ ...place, uuid: generateUniqueId2(), remoteId: index + 1, isSync: true })
    entry.date = add(now(), { days: -index })
    // The oldest entry is day 1 and today's has the number count, so the text tells how far back
    // an entry lies.
    const diary = writeJson([{ insert: `第 ${count - index} 天，线一紧他就笑，笑得帽子都掉了。\n` }])
    entry.setContext(Object.assign(new DuskLeafDiaryOpenaiResult(), { diary }))
    return entry
  }
  for (let first = 0; first < count; first += portion) {
    const length = Math.min(portion, count - first)
    await saveAll(Array.from({ length }, (_, index) => newEntry(first + index)), { isSync: false, silent: true })
  }
}
