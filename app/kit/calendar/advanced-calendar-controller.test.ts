/*
 * Checks which month and week are in view after days are picked and pages are turned, with dates
 * worked out by hand. Each expectation reads month, week and row together, since the row is found
 * by looking the week up in the month's grid.
 */
import { expect, test } from 'vitest'
import { AdvancedCalendarController } from './advanced-calendar-controller.ts'
import { monthGrid } from './month-grid.ts'

// 1 June 2026 is a Monday and opens its own grid; 1 November is a Sunday, so its row begins six
// days earlier.
test.each([
  ['2026-06-01', '2026-06-01', '2026-07-12'],
  ['2026-11-01', '2026-10-26', '2026-12-06'],
])('the six weeks of %s run from Monday %s to Sunday %s', (month, first, last) => {
  const days = monthGrid(month).flat()
  expect([days[0], days.at(-1), days.length]).toEqual([first, last, 42])
})

const inView = ({ month, week, row }: AdvancedCalendarController) => [month, week, row]

test('weeks turn on without an end, and the month follows over the years', () => {
  const calendar = new AdvancedCalendarController('2026-12-17 08:00:00.000000')
  // 54 weeks are 378 days: from Monday 2026-12-14 to 2027-12-27. Turning picks nothing, so the
  // value stays.
  for (let week = 0; week < 54; week++) calendar.turnWeek(1)
  expect(inView(calendar)).toEqual(['2027-12-01', '2027-12-27', 4])
  expect(calendar.value).toBe('2026-12-17')
})

test('the week in view is always a line of the month in view', () => {
  const calendar = new AdvancedCalendarController('2026-09-16')
  calendar.expansion = 1
  // The grid of October runs from 28 September to 8 November. The picked 16 September isn't in it,
  // so the week falls back to the one with 1 October.
  calendar.turnMonth(1)
  expect(inView(calendar)).toEqual(['2026-10-01', '2026-09-28', 0])
  // While the month is open, a day in its grid leaves the month as it is, even if it belongs to
  // the next one.
  calendar.value = '2026-11-03'
  expect(inView(calendar)).toEqual(['2026-10-01', '2026-11-02', 5])
  // Closed to one week, the calendar takes the month of whatever day is picked.
  calendar.expansion = 0
  calendar.value = '2026-11-04'
  expect(inView(calendar)).toEqual(['2026-11-01', '2026-11-02', 1])
  calendar.value = '2024-02-29'
  expect(inView(calendar)).toEqual(['2024-02-01', '2024-02-26', 4])
})
