export interface Calendar {
  uuid: number
}

/** The user's place in one calendar. */
export interface Member {
  calendarUuid: number
  readonly calendar: Calendar
}

/** What controllers ask about the logged-in user's calendars; the calendar service answers. */
export interface CalendarSource {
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
