import { effectScope, watch } from 'vue'
import { clock } from '#app/base/clock.ts'
import type { Cancel } from '#app/base/lifetime.ts'
import { dayEnd, millisecondsBetween, now, today, type Day, type WallTime } from '#app/base/time.ts'
import { lifecycle } from '#app/platform/lifecycle.ts'
import { currentDay, timesOn } from '#app/services/records/day-pages.ts'

/** Tells which day it is: now, after each midnight, and when the app comes back on another one. */
export const followDay = (show: (day: Day) => unknown) => follow(today, dayEnd, show)

/** Tells which day's page of the timeline is the current one, which lasts as long as the user has set. */
export const followPage = (show: (day: Day) => unknown) => follow(currentDay, (page) => timesOn(page)[1], show)

function follow(current: () => Day, endOf: (day: Day) => WallTime, show: (day: Day) => unknown): Cancel {
  let shown: Day | undefined
  let cancelEnd: Cancel = () => {}

  function check() {
    const day = current()
    cancelEnd()
    cancelEnd = clock.after(millisecondsBetween(now(), endOf(day)) + 1000, check)
    if (shown !== day) show((shown = day))
  }

  const stop = lifecycle.onChange((state) => state === 'resumed' && check())
  const setting = effectScope(true)
  setting.run(() => watch(() => endOf(today()), check, { flush: 'sync' }))
  check()
  return () => {
    cancelEnd()
    stop()
    setting.stop()
  }
}
