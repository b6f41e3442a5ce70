/*
 * Plays whole drags through maskDrag and checks the day, the expansion and whether the calendar
 * was rolled up.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { AdvancedCalendarController } from '#app/kit/calendar/advanced-calendar-controller.ts'
import type { Drag } from '#app/kit/gesture.ts'
import { maskDrag } from './mask-drag.ts'

const rollUp = vi.fn()
beforeEach(() => rollUp.mockClear())

/** A finger that goes evenly from where it is to there. */
function drag(calendar: AdvancedCalendarController, x: number, y: number) {
  const handler = maskDrag(calendar, rollUp)
  const at = (share: number) => ({ dx: x * share, dy: y * share }) as Drag
  // The direction is settled here, after a tenth of the way, and holds for the moves that follow.
  handler.claims(at(0.1))
  for (let step = 1; step <= 20; step++) handler.move(at(step / 20))
  handler.end(at(1))
}

// A day changes only beyond 50 pixels from the last change. In steps of 6, the drag of 120 changes
// it at 54 and 108, so two days; exactly 50 changes nothing.
test.each([
  [120, '2024-03-12'],
  [-60, '2024-03-09'],
  [50, '2024-03-10'],
])('a drag of %s pixels sideways leads to %s', (x, day) => {
  const calendar = new AdvancedCalendarController('2024-03-10')
  drag(calendar, x, 10)
  expect([calendar.value, calendar.expansion]).toEqual([day, 0])
})

// 200 pixels make a whole month: 120 reaches 0.6 and settles open, 100 reaches 0.5 and falls back.
// A month that starts open never rolls up in the same drag.
test.each([
  ['draws a week open to its month', 0, 120, 1, false],
  ['lets it go halfway', 0, 100, 0, false],
  ['only folds the month', 1, -250, 0, false],
  ['rolls the week up', 0, -30, 0, true],
])('a drag up or down %s', (_, before, y, after, isClosed) => {
  const calendar = new AdvancedCalendarController('2024-03-10')
  calendar.expansion = before
  drag(calendar, 0, y)
  expect([calendar.expansion, rollUp.mock.calls.length > 0]).toEqual([after, isClosed])
})
