import { toInteger } from '#app/base/json.ts'
import { dayOf, today, type Day } from '#app/base/time.ts'
import type { DbAppsCalendar } from '#app/data/calendar/db-apps-calendar.ts'
import type { Cycle } from './cycle.ts'
import { periodMarkers, type DbMenstruationCalendar } from './db-menstruation-calendar.ts'

/** The calendar's cycle as it is marked and set now. Whoever draws many days of it keeps it until something changes. */
export function cycleOf(calendar: DbAppsCalendar, day = today()): Cycle {
  const markers = periodMarkers.all.filter(({ calendarUuid, isDelete }) => calendarUuid === calendar.uuid && !isDelete)
  return {
    starts: daysOf(markers.filter(({ isStart }) => isStart)),
    ends: daysOf(markers.filter(({ isEnd }) => isEnd)),
    cycleDays: daysSet(calendar, 'cycle_days') ?? 28,
    periodDays: daysSet(calendar, 'period_days') ?? 5,
    today: day,
  }
}

/** Several rows of one day count once. */
const daysOf = (markers: readonly DbMenstruationCalendar[]): Day[] =>
  [...new Set(markers.flatMap(({ date }) => (date ? dayOf(date) : [])))].sort().reverse()

function daysSet(calendar: DbAppsCalendar, key: string) {
  const days = toInteger(calendar.getAttr(key))
  return days && days > 0 ? days : undefined
}
