/*
 * Holds the answers of the guide until they are written to the calendars. The relation decides
 * what is written: none leaves everything as it was, and only 妈妈 reaches the mother's state.
 */
import type { WallTime } from '#app/base/time.ts'
import type { DbAppsCalendar } from '#app/data/calendar/db-apps-calendar.ts'
import type { DbCalendarUserIndex } from '#app/data/calendar/db-calendar-user-index.ts'
import { DbAppsCalendarMomState } from '#app/data/calendar/mom-state.ts'

/** What the guide has been told. */
export class GuideModel {
  /** Who the user is to the baby. */
  relation = ''
  /** A mother's stage. */
  state?: DbAppsCalendarMomState
  dueDate?: WallTime

  updateCalendar(calendar: DbAppsCalendar) {
    if (!this.isMother) return
    const state = calendar.getMomState()
    // A mother who named no stage already has her child.
    state.state = this.state ?? DbAppsCalendarMomState.inParenting
    // Without a due date this clears the one stored before.
    state.pregnantDate = this.dueDate
    calendar.updateMomState(state)
  }

  updateCalendarUserIndex(member: DbCalendarUserIndex) {
    if (this.relation) member.setRelationship(this.relation)
  }

  get isMother() {
    return this.relation === '妈妈'
  }
}
