import { add } from '#app/base/time.ts'
import type { AdvancedCalendarController } from '#app/kit/calendar/advanced-calendar-controller.ts'
import type { DragHandler } from '#app/kit/gesture.ts'

/** How far a finger goes from one week to the whole month. */
const distance = 200
/** How far it goes from one day to the next. */
const stride = 50

/** A finger beside the calendar draws it open, pushes it together and away, or goes from day to day. */
export function maskDrag(calendar: AdvancedCalendarController, rollUp: () => void): DragHandler {
  let isSideways = false
  let expansion = 0
  let steppedAt = 0

  function step(dx: number) {
    if (Math.abs(dx - steppedAt) <= stride) return
    calendar.value = add(calendar.value, { days: Math.sign(dx - steppedAt) })
    steppedAt = dx
  }

  return {
    claims({ dx, dy }) {
      isSideways = Math.abs(dx) > Math.abs(dy)
      expansion = calendar.expansion
      steppedAt = 0
      return true
    },
    move({ dx, dy }) {
      if (isSideways) step(dx)
      else if (dy < 0 && !expansion && !calendar.expansion) rollUp()
      else calendar.expand(expansion + dy / distance)
    },
    end() {
      if (!isSideways) calendar.settle()
    },
  }
}
