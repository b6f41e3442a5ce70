/*
 * Finds when a tool was last used and puts that time into words. Tools named in the table below
 * are looked up among the calendar's events, the others among its records. Either way a live query
 * passes the time to the callback, and the caller gets back what ends it.
 */
import { toDisplayTime } from '#app/base/date-texts.ts'
import { timeAgo } from '#app/base/relative-time.ts'
import { dayOf, type WallTime } from '#app/base/time.ts'
import type { DbApps } from '#app/data/apps/db-apps.ts'
import { getEnteredTypes } from '#app/data/apps/record-form.ts'
import { dbCalendarEvents, EventType } from '#app/data/events/db-calendar-event.ts'
import { dbMenstruations } from '#app/data/menstruation/db-menstruation.ts'
import { currentDay } from '#app/services/records/day-pages.ts'
import { formRecords } from '#app/services/records/day-view.ts'
import { liveQuery } from '#app/store/live-query.ts'

const eventTypes: Partial<Record<string, EventType>> = {
  calendar_task: EventType.task,
  calendar_notes: EventType.notes,
  countdown_days: EventType.countdownDays,
  birthdayRecord: EventType.birthdayRecord,
}

/**
 * Deeper levels count too: an entry of weight is a use of baby_home, which holds it through
 * baby_growth.
 */
const formNamesOf = (app: DbApps): string[] => [app.formName, ...getEnteredTypes(app).flatMap(formNamesOf)]

/** Shows when something was last recorded with the tool, now and after each change. */
export function followLastUse(app: DbApps, calendar: { uuid: number }, show: (time?: WallTime) => void) {
  const type = eventTypes[app.formName]
  if (type) {
    const events = dbCalendarEvents.where({ calendarUuid: calendar.uuid, isDelete: false }, ({ eventType }) => eventType.has(type))
    // An event counts from its last change, a record from the date it bears.
    return liveQuery([dbCalendarEvents], () => events.max('updatedAt'), show)
  }
  const records = formRecords(calendar, formNamesOf(app))
  return liveQuery([dbMenstruations], () => records.max('date'), show)
}

export function tellLastUse({ formName }: DbApps, time: WallTime) {
  if (eventTypes[formName]) return toDisplayTime(time)
  // A page of the diary has a date, but no hour.
  return formName === 'calendar_journal' && dayOf(time) >= currentDay() ? '今天' : timeAgo(time)
}
