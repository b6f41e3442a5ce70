import { isJsonMap, toList, type JsonMap } from '#app/base/json.ts'
import { debugLog } from '#app/base/log.ts'
import { isLogin } from '#app/base/login.ts'
import { DbAppsCalendar } from '#app/data/calendar/db-apps-calendar.ts'
import { DbCalendarUserIndex } from '#app/data/calendar/db-calendar-user-index.ts'
import { putServerCalendars, type ServerCalendar } from '#app/data/calendar/server-calendars.ts'
import { UserSession } from '#app/link/session/user-session.ts'
import { getMainCalendar } from './user-calendars.ts'

/** Stores the calendars that come with a log-in. One that can't be read doesn't hold up the others. */
export async function loginResponse({ default_calendar, calendars }: JsonMap) {
  await putServerCalendars([default_calendar, ...toList(calendars)].flatMap(readEntry))
}

function readEntry(member: unknown): ServerCalendar[] {
  try {
    if (!isJsonMap(member) || !isJsonMap(member.calendar)) throw new TypeError('This is no place in a calendar')
    DbCalendarUserIndex.fromJson(member)
    DbAppsCalendar.fromJson(member.calendar)
    return [{ member, calendar: member.calendar }]
  } catch (error) {
    debugLog('A calendar of the log-in can\'t be read', { error, tag: 'calendars' })
    return []
  }
}

/** Nothing works without the user's own calendar: only a new log-in brings it. */
export async function requireMainCalendar() {
  if (isLogin() && !getMainCalendar()) await UserSession.instance.logout()
}
