/*
 * Fills the first calendar found in the database with countdowns whose dates, kinds and titles
 * follow from their index, so that each run has the same mixture. The database must already hold a
 * calendar. All events are built first and then saved in one call.
 */
import { generateUniqueId2 } from '#app/base/ids.ts'
import { temporalReady } from '#app/base/temporal.ts'
import { add, now } from '#app/base/time.ts'
import { dbAppsCalendars } from '#app/data/calendar/db-apps-calendar.ts'
import { DbCalendarEvent } from '#app/data/events/db-calendar-event.ts'
import { RepeatAttribute } from '#app/data/events/repeat/repeat-attribute.ts'
import { openDatabase } from '#app/shell/open-database.ts'
import { saveAll } from '#app/store/row.ts'

const cardTypes = ['countdownDay', 'birthday', 'memorial'] as const

/** Writes synced countdowns of all kinds into the logged-in user's calendar. */
export async function fillCountdowns(count: number) {
  await temporalReady
  await openDatabase(() => {})
  const { uuid: calendarUuid, remoteId: calendarId = 0 } = (await dbAppsCalendars.where().first())!
  const newCountdown = (index: number) => {
    // Days run from 300 ago to 599 ahead: index 0 gives -300, index 1 -263, index 25 -275. As 37
    // and 900 share no factor, the first 900 countdowns all fall on different days.
    const eventTime = add(now(), { days: ((index * 37) % 900) - 300 })
    const place = { calendarUuid, calendarId, uuid: generateUniqueId2(), remoteId: index + 1, isSync: true }
    const event = DbCalendarEvent.of({ ...place, eventTime, eventType: ['countdownDays'], title: `${index + 1} 去看外婆` })
    event.setCountdownDaysCardType(cardTypes[index % cardTypes.length]!)
    event.setRepeatAttribute(RepeatAttribute.of({ eventTime }))
    return event
  }
  await saveAll(Array.from({ length: count }, (_, index) => newCountdown(index)), { isSync: false, silent: true })
}
