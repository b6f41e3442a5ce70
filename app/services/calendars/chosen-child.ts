import { eventBus } from '#app/base/events.ts'
import { addUserId } from '#app/base/login.ts'
import { EventSwitchCalendar } from '#app/data/app-events/event-switch-calendar.ts'
import { DbAppsCalendarStyle } from '#app/data/calendar/db-apps-calendar.ts'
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

/** The child that the user has turned to stays the chosen one. */
export const followChosenChild = () =>
  eventBus.on(EventSwitchCalendar, ({ member }) => {
    if (member.calendar.style === DbAppsCalendarStyle.childrenCalendar) setUserSelectChildrenCalendar(member)
  })
