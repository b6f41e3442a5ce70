import { addUserId } from '#app/base/login.ts'
import type { DbCalendarUserIndex } from '#app/data/calendar/db-calendar-user-index.ts'
import { preferences } from '#app/platform/preferences.ts'
import { getUserChildrenCalendars } from './user-calendars.ts'

const key = () => addUserId('selectChildrenCalendar')

/** The child whose home is shown; the first one until the user chooses. */
export function getUserSelectChildrenCalendar(): DbCalendarUserIndex | undefined {
  const children = getUserChildrenCalendars()
  return children.find(({ uuid }) => uuid === preferences.number(key())) ?? children[0]
}

export const setUserSelectChildrenCalendar = ({ uuid }: DbCalendarUserIndex) => preferences.set(key(), uuid)
