import { addUserId } from '#app/base/login.ts'
import type { DbCalendarUserIndex } from '#app/data/calendar/db-calendar-user-index.ts'
import { preferences } from '#app/platform/preferences.ts'
import { getUserChildrenCalendars, isOfChild } from './user-calendars.ts'

const key = () => addUserId('selectChildrenCalendar')

/** The child that the user has chosen last, on any page; the first one until then. */
export function getUserSelectChildrenCalendar(): DbCalendarUserIndex | undefined {
  const children = getUserChildrenCalendars()
  return children.find(({ uuid }) => uuid === preferences.number(key())) ?? children[0]
}

/** The child to whom a page of this calendar leads: its own, or else the chosen one. */
export const childFor = (member: DbCalendarUserIndex) => (isOfChild(member) ? member : getUserSelectChildrenCalendar())

export const setUserSelectChildrenCalendar = ({ uuid }: DbCalendarUserIndex) => preferences.set(key(), uuid)

/** Calendars of others leave the chosen child as it is. */
export function rememberChild(member: DbCalendarUserIndex) {
  if (isOfChild(member)) void setUserSelectChildrenCalendar(member)
}
