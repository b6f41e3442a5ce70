import type { DbCalendarUserIndex } from '#app/data/calendar/db-calendar-user-index.ts'

/** Another calendar was chosen; `member` is the user's membership in it. */
export class EventSwitchCalendar {
  readonly member: DbCalendarUserIndex

  constructor(member: DbCalendarUserIndex) {
    this.member = member
  }
}
