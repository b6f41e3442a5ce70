import { clock } from '#app/base/clock.ts'
import type { Cancel } from '#app/base/lifetime.ts'
import { dayEnd, millisecondsBetween, now, today, type Day } from '#app/base/time.ts'
import { lifecycle } from '#app/platform/lifecycle.ts'

/** Tells which day it is: now, after each midnight, and when the app comes back on another one. */
export function followDay(show: (day: Day) => unknown): Cancel {
  let shown: Day | undefined
  let cancelMidnight: Cancel = () => {}

  function check() {
    cancelMidnight()
    cancelMidnight = clock.after(millisecondsBetween(now(), dayEnd(now())) + 1000, check)
    if (shown !== today()) show((shown = today()))
  }

  const stop = lifecycle.onChange((state) => state === 'resumed' && check())
  check()
  return () => {
    cancelMidnight()
    stop()
  }
}
