import { atTimeOfDay, type TimeOfDay } from '#app/base/time-of-day.ts'
import { add, dayOf, lasting, now, type Day, type WallTime } from '#app/base/time.ts'

export interface Times {
  startTimer: WallTime
  endTimer: WallTime
}

interface Place {
  /** The entry's own. */
  day: Day
  /** What stood there before anything was corrected. */
  before: Partial<Times>
}

/**
 * On which days two times by hand lie. A correction is meant for the days on which it shares most with what stood there;
 * all else for the entry's own day. Of the two nights that touch it, that is the one before if the other wouldn't be over
 * yet, or lies further from what stood there. What would only begin later today was yesterday.
 */
export function placeTimes(start: TimeOfDay, end: TimeOfDay, { day, before }: Place): Times {
  const from = (day: Day, days = 0) => timesFrom(add(day, { days }), start, end)
  const own = from(day)
  const isFar = before.endTimer !== undefined && own.startTimer > add(before.endTimer, { hours: 12 })
  const isOther = own.startTimer > now() || (dayOf(own.endTimer) > day && (isFar || own.endTimer > now()))
  const near = [-1, 0, 1].map((days) => from(dayOf(before.startTimer ?? day), days))
  const usual = isOther ? from(day, -1) : own
  return near.reduce((best, times) => (shared(times, before) > shared(best, before) ? times : best), usual)
}

function timesFrom(day: Day, start: TimeOfDay, end: TimeOfDay): Times {
  const [startTimer, endTimer] = [atTimeOfDay(day, start), atTimeOfDay(day, end)]
  return { startTimer, endTimer: endTimer < startTimer ? add(endTimer, { days: 1 }) : endTimer }
}

function shared(times: Times, { startTimer, endTimer }: Partial<Times>) {
  if (!startTimer || !endTimer) return 0
  const [, start] = [times.startTimer, startTimer].sort()
  const [end] = [times.endTimer, endTimer].sort()
  return lasting(start!, end)
}
