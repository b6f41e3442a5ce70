import type { DbAppsCalendar as Calendar } from '#app/data/calendar/db-apps-calendar.ts'
import type { DbCalendarUserIndex as Member } from '#app/data/calendar/db-calendar-user-index.ts'

export type { Calendar, Member }

/** What controllers ask about the logged-in user's calendars; the calendar service answers. */
interface CalendarSource {
  /** None when nobody is logged in. */
  getMainCurrent(): Member | undefined
  /** Without a calendar: the place in the main one. */
  getnUserIndex(calendar?: Calendar): Member | undefined
}

const nobody: CalendarSource = { getMainCurrent: () => undefined, getnUserIndex: () => undefined }

let current = nobody

export const calendarSource = () => current

export function setCalendarSource(source: CalendarSource = nobody) {
  current = source
}
