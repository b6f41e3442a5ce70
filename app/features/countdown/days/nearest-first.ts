/*
 * Orders countdowns in two stages: they are grouped by pin and end time, then each group is sorted
 * by day. The groups stay in the order in which they first turn up, so the caller's order between
 * them stands.
 */
import { toMap } from '#app/base/json.ts'
import { compareTimes, dayOf, today, type Day } from '#app/base/time.ts'
import { CountdownDaysAttr, CountdownDaysCardType, nextAnniversary } from '#app/data/events/countdown-event.ts'
import type { DbCalendarEvent } from '#app/data/events/db-calendar-event.ts'

type Place = Pick<DbCalendarEvent, 'isPinToTop' | 'deadTime' | 'eventTime' | 'attribute'>

/** Among those that the database leaves in no order: what is to come, the nearest first, then what has passed. */
export function nearestFirst<Event extends Place>(events: readonly Event[]): Event[] {
  const groups = Map.groupBy(events, ({ isPinToTop, deadTime }) => `${isPinToTop} ${deadTime}`)
  return [...groups.values()].flatMap(sortByDay)
}

function sortByDay<Event extends Place>(events: readonly Event[]) {
  const now = today()
  const placed = events.map((event) => ({ event, day: dayOfCard(event, now) }))
  // Today itself counts as coming; only earlier days are past.
  const { coming = [], past = [] } = Object.groupBy(placed, ({ day }) => (day < now ? 'past' : 'coming'))
  coming.sort((one, other) => compareTimes(one.day, other.day))
  // The other way round than above: yesterday stands before last year.
  past.sort((one, other) => compareTimes(other.day, one.day))
  return [...coming, ...past].map(({ event }) => event)
}

/**
 * A birthday counts by its next anniversary, not by the day of birth, which would put it among the
 * past.
 */
function dayOfCard({ eventTime = '', attribute }: Place, now: Day) {
  const isBirthday = toMap(attribute)?.[CountdownDaysAttr.cardType] === CountdownDaysCardType.birthday
  return isBirthday && eventTime ? nextAnniversary(eventTime, now) : dayOf(eventTime)
}
