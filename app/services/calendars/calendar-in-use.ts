import { eventBus } from '#app/base/events.ts'
import { EventSwitchCalendar } from '#app/data/app-events/event-switch-calendar.ts'
import type { DbCalendarUserIndex } from '#app/data/calendar/db-calendar-user-index.ts'
import { observe } from '#app/store/row.ts'
import { getMainCurrent, getUserRoles } from './user-calendars.ts'

const last = observe<{ member?: DbCalendarUserIndex }>({})

/** The user's place in the calendar that he turned to last; in his own until then, and when he has left the other. */
export const getMemberInUse = () => getUserRoles().find((member) => member === last.member) ?? getMainCurrent()

export const followMemberInUse = () => eventBus.on(EventSwitchCalendar, ({ member }) => (last.member = member))

/** Pages whose settings hold for one calendar say for which, unless it is the user's own. */
export const calendarNote = (member?: DbCalendarUserIndex) =>
  member && member !== getMainCurrent() ? `用于“${member.getRoleName()}”和它的所有成员` : undefined
