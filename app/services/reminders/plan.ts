import { debugLog } from '#app/base/log.ts'
import { add, type WallTime } from '#app/base/time.ts'
import type { DbCalendarEvent } from '#app/data/events/db-calendar-event.ts'
import type { Span, Surroundings } from '#app/data/events/repeat/occurrences.ts'
import { remindersOf, type Reminder } from '#app/data/events/repeat/reminders.ts'
import type { RepeatAttribute } from '#app/data/events/repeat/repeat-attribute.ts'
import { RepeatUnit } from '#app/data/events/repeat/repeat-unit.ts'
import type { PlannedReminder } from '#app/data/events/schedule/store-plan.ts'

/** A phone holds only so many alarms. */
const mostAlarms = 400

export const yearsAhead = 10

/** The plan reaches as far as there are alarms for it: thousands of daily reminders fill it within days. */
const reaches = [{ days: 2 }, { days: 14 }, { days: 90 }, { years: 2 }, { years: yearsAhead }]

interface Moments {
  now: WallTime
  /** The first reminder of an event, by its local id, that has rung and that nobody has seen yet. */
  unseen: ReadonlyMap<number, WallTime>
}

/** What the phone shall ring for, the next ones first, and what has rung since the first unseen reminder of its event. */
export function planReminders(events: readonly DbCalendarEvent[], { now, unseen }: Moments, around: Surroundings) {
  const sources = events.flatMap(sourceOf)
  for (const reach of reaches) {
    const to = add(now, reach)
    const rings = sources.flatMap((source) => ringsOf(source, { from: unseen.get(source.event.localId) ?? now, to }, around))
    const coming = rings.filter(({ time }) => time > now)
    if (coming.length < mostAlarms && reach !== reaches.at(-1)) continue
    const next = coming.sort((one, other) => (one.time < other.time ? -1 : 1)).slice(0, mostAlarms)
    return [...rings.filter(({ time }) => time <= now), ...next].map(describe)
  }
  return []
}

interface Source {
  event: DbCalendarEvent
  rule: RepeatAttribute
}

type Ring = Source & Reminder

/** A one-off task that is done is silent. */
function sourceOf(event: DbCalendarEvent): Source[] {
  const rule = event.ringingRule
  return rule && !(event.status === 1 && rule.unit === RepeatUnit.none) ? [{ event, rule }] : []
}

/** A rule that makes no sense silences its own event, and no other one. */
function ringsOf(source: Source, span: Span, around: Surroundings): Ring[] {
  try {
    return remindersOf(source.rule, source.event, span, around).map((reminder) => ({ ...reminder, ...source }))
  } catch (error) {
    debugLog(`Event ${source.event.localId} can't ring`, { error, tag: 'reminders' })
    return []
  }
}

function describe({ event, rule, time, occurrence }: Ring): PlannedReminder {
  const isRepeat = !event.isEventTypeCountDown() && rule.unit === RepeatUnit.none
  return { typeId: event.localId, reminder: time, title: titleAt(event, time, occurrence), isRepeat }
}

/** A countdown counts to the day that it announces; memorial days go on counting from the first one. */
function titleAt(event: DbCalendarEvent, now: WallTime, occurrence: WallTime) {
  if (!event.isEventTypeCountDown()) return event.title || '提醒'
  const seen = { now, eventTime: event.isMemorialDayCard() ? event.eventTime : occurrence }
  const left = event.getCountdownDaysLeftDays(seen)
  return event.getCountdownDaysTitle(seen) + (left ? `${left}天` : '')
}
