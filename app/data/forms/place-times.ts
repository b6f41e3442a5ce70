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
 * all else for the entry's own day, and a night that wouldn't be over yet began the day before.
 */
export function placeTimes(start: TimeOfDay, end: TimeOfDay, { day, before }: Place): Times {
  const from = (days: number) => timesFrom(add(day, { days }), start, end)
  const own = from(0)
  const isAhead = dayOf(own.endTimer) > day && own.endTimer > now()
  const days = [isAhead ? from(-1) : own, from(-1), own, from(1)]
  return days.reduce((best, times) => (shared(times, before) > shared(best, before) ? times : best))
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
