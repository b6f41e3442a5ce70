import { add, type WallTime } from '#app/base/time.ts'
import { DbCalendarEvent } from '#app/data/events/db-calendar-event.ts'
import type { Span, Surroundings } from '#app/data/events/repeat/occurrences.ts'
import { remindersOf, type Reminder } from '#app/data/events/repeat/reminders.ts'
import { RepeatUnit } from '#app/data/events/repeat/repeat-unit.ts'
import type { PlannedReminder } from '#app/data/events/schedule/store-plan.ts'

/** A phone holds only so many alarms. */
const mostAlarms = 400

export const yearsAhead = 10

/** The plan reaches as far as there are alarms for it: thousands of daily reminders fill it within days. */
const reaches = [{ days: 2 }, { days: 14 }, { days: 90 }, { years: 2 }, { years: yearsAhead }]

interface Moments {
  /** Reminders that nobody has seen yet start here. */
  since: WallTime
  now: WallTime
}

/** What the phone shall ring for: the next ones first, and those of the past since then. */
export function planReminders(events: readonly DbCalendarEvent[], { since, now }: Moments, around: Surroundings) {
  const reminding = events.filter(mayRing)
  for (const reach of reaches) {
    const span = { from: since, to: add(now, reach) }
    const rings = reminding.flatMap((event) => ringsOf(event, span, around))
    const coming = rings.filter(({ time }) => time > now)
    if (coming.length < mostAlarms && reach !== reaches.at(-1)) continue
    const next = coming.sort((one, other) => (one.time < other.time ? -1 : 1)).slice(0, mostAlarms)
    return [...rings.filter(({ time }) => time <= now), ...next].map(describe)
  }
  return []
}

interface Ring extends Reminder {
  event: DbCalendarEvent
}

const ringsOf = (event: DbCalendarEvent, span: Span, around: Surroundings): Ring[] =>
  remindersOf(event.getRepeatAttribute(), event, span, around).map((reminder) => ({ ...reminder, event }))

/** A one-off task that is done is silent. */
const mayRing = (event: DbCalendarEvent) =>
  event.isRemind() && !(event.status === 1 && event.getRepeatAttribute().unit === RepeatUnit.none)

function describe({ event, time, occurrence }: Ring): PlannedReminder {
  const isRepeat = !event.isEventTypeCountDown() && event.getRepeatAttribute().unit === RepeatUnit.none
  return { typeId: event.localId, reminder: time, title: titleAt(event, time, occurrence), isRepeat }
}

/** A countdown counts to the day that it announces; memorial days go on counting from the first one. */
function titleAt(event: DbCalendarEvent, now: WallTime, occurrence: WallTime) {
  if (!event.isEventTypeCountDown()) return event.title || '提醒'
  const seen = { now, eventTime: event.isMemorialDayCard() ? event.eventTime : occurrence }
  return `${event.getCountdownDaysTitle(seen)}${event.getCountdownDaysLeftDays(seen)}天`
}
