import { getUserId } from '#app/base/login.ts'
import { calendars, DbAppsCalendarStyle, getCalendar } from '#app/data/calendar/db-apps-calendar.ts'
import { members, type DbCalendarUserIndex } from '#app/data/calendar/db-calendar-user-index.ts'

/** The user's places in all calendars that are on this phone. */
export const getUserRoles = (userId = getUserId()) =>
  members.all.filter((member) => {
    const calendar = getCalendar(member.calendarUuid ?? 0)
    return member.userId === userId && !member.isDelete && calendar && !calendar.isDelete
  })

/** The user's own private calendar. */
export const getMainCalendar = (userId = getUserId()) =>
  calendars.all.find(
    (calendar) =>
      calendar.userId === userId &&
      calendar.style === DbAppsCalendarStyle.privateCalendar &&
      calendar.isCanDelete === false,
  )

/** The logged-in user's place in the calendar, by default in the main one. */
export const getnUserIndex = (calendar: { uuid: number } | undefined = getMainCalendar()) =>
  getUserRoles().find(({ calendarUuid }) => calendarUuid === calendar?.uuid)

/** The calendar has ended, or his place in it; one that is only being made has neither. */
export const hasLeft = (calendar: { uuid: number; isDelete: boolean }) => {
  const isPlace = (member: DbCalendarUserIndex) => member.calendarUuid === calendar.uuid && member.userId === getUserId()
  return calendar.isDelete || (!getnUserIndex(calendar) && members.all.some(isPlace))
}

export const getMainCurrent = () => getnUserIndex()

export const isOfChild = ({ calendar }: DbCalendarUserIndex) => calendar.style === DbAppsCalendarStyle.childrenCalendar

/** Wherever one of them is chosen, his own stands first. */
export function calendarChoices() {
  const own = getMainCurrent()
  return getUserRoles().sort((one, other) => Number(other === own) - Number(one === own))
}

export const getUserChildrenCalendars = () => getUserRoles().filter(isOfChild)

/** Settings that hold for one calendar say for which, unless it is the user's own. */
export const calendarNote = (member?: DbCalendarUserIndex) =>
  member && member !== getMainCurrent() ? `用于“${member.getRoleName()}”和它的所有成员` : undefined

/** What pages ask about calendars; the shell hands it to them. */
export const userCalendars = { getMainCurrent, getnUserIndex }
