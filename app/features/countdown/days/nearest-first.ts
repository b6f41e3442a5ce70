import { today } from '#app/base/time.ts'
import type { DbCalendarEvent } from '#app/data/events/db-calendar-event.ts'

/** Among those that the database leaves in no order: what is to come, the nearest first, then what has passed. */
export function nearestFirst(events: readonly DbCalendarEvent[]): DbCalendarEvent[] {
  const groups = Map.groupBy(events, ({ isPinToTop, deadTime }) => `${isPinToTop} ${deadTime}`)
  return [...groups.values()].flatMap(sortByDistance)
}

function sortByDistance(events: readonly DbCalendarEvent[]) {
  const day = today()
  const hasPassed = (event: DbCalendarEvent) => !event.isBirthdayCard() && (event.eventTime ?? '') < day
  const placed = events.map((event) => ({ event, hasPassed: hasPassed(event), days: event.getCountdownDaysLeftDays() }))
  placed.sort((one, other) => Number(one.hasPassed) - Number(other.hasPassed) || one.days - other.days)
  return placed.map(({ event }) => event)
}
