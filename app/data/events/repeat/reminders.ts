import { add, dayOf, dayStart, type WallTime } from '#app/base/time.ts'
import { atTimeOfDay } from '#app/base/time-of-day.ts'
import { getPeriodic, isSkipped, type Placed, type Span, type Surroundings } from './occurrences.ts'
import type { RepeatAttribute } from './repeat-attribute.ts'

/** One ring of the phone. */
export interface Reminder {
  time: WallTime
  /** When the event that it announces takes place. */
  occurrence: WallTime
}

const dayLength = 86_400_000
/** Ten years; what claims to be longer is no advance. */
const longestAdvance = 3660 * dayLength

/** When the phone rings for an event within the span: in order, once a minute. */
export function remindersOf(rule: RepeatAttribute, event: Placed, span: Span, around: Surroundings): Reminder[] {
  if (!rule.getMaxDateTime()) return []
  const longest = Math.max(0, ...advancesOf(rule))
  const reach = { from: dayStart(span.from), to: add(span.to, { days: Math.ceil(longest / dayLength) }) }
  const byMinute = new Map<string, Reminder>()
  for (const occurrence of getPeriodic(rule, event, reach, around))
    for (const time of ringsFor(rule, occurrence)) {
      const isMeant = time >= span.from && time <= span.to && !isSkipped(rule, time, around)
      if (isMeant && !byMinute.has(minuteOf(time))) byMinute.set(minuteOf(time), { time, occurrence })
    }
  return [...byMinute.values()].sort((one, other) => (one.time < other.time ? -1 : 1))
}

const minuteOf = (time: WallTime) => time.slice(0, 16)

const advancesOf = ({ advanceRemindTime }: RepeatAttribute) => advanceRemindTime.filter((ahead) => ahead <= longestAdvance)

const ringsFor = (rule: RepeatAttribute, occurrence: WallTime) => [
  occurrence,
  ...advancesOf(rule).map((ahead) => getAdvanceRemindTime(occurrence, ahead)),
  ...rule.specificRemindTimes.map((time) => atTimeOfDay(occurrence, time)),
]

/**
 * Less than a day means exactly that long before. From a day on whole days count, and the rest is the time of day:
 * 38 hours are the day before at 14:00.
 */
export function getAdvanceRemindTime(occurrence: WallTime, ahead: number): WallTime {
  const days = Math.floor(ahead / dayLength)
  if (days < 1) return add(occurrence, { milliseconds: -Math.max(ahead, 0) })
  const minutes = Math.floor((ahead % dayLength) / 60_000) || 9 * 60
  return atTimeOfDay(add(dayOf(occurrence), { days: -days }), { hour: Math.floor(minutes / 60), minute: minutes % 60 })
}
