/*
 * Checks which birthdays a child's years offer, how they are titled, and which of them a stored
 * photo belongs to.
 */
import { expect, test } from 'vitest'
import { DbAppsCalendar } from '#app/data/calendar/db-apps-calendar.ts'
import { CalendarEventAttr } from '#app/data/events/countdown-event.ts'
import { isOf, newBirthdayPhoto } from './birthday-photos.ts'
import { titleOf, yearsOf } from './child-years.ts'

// This year's birthday counts even if it is still to come, and next year's is offered too. One
// born on 29 February has it on 1 March in common years.
test.each([
  ['2025-10-29', '2027-01-02', [
    '2025-10-29 刚出生和奶奶的合影', '2026-10-29 1岁和奶奶的合影', '2027-10-29 2岁 今年和奶奶的合影', '2028-10-29 明年和奶奶的合影',
  ]],
  ['2024-12-31', '2024-12-31', ['2024-12-31 刚出生和奶奶的合影', '2025-12-31 明年和奶奶的合影']],
  ['2024-02-29', '2026-03-01', [
    '2024-02-29 刚出生和奶奶的合影', '2025-03-01 1岁和奶奶的合影', '2026-03-01 2岁 今年和奶奶的合影', '2027-03-01 明年和奶奶的合影',
  ]],
  ['2028-05-01', '2026-12-20', ['2028-05-01 刚出生和奶奶的合影']],
])('a child of %s has on %s these years', (birth, today, expected) => {
  expect(yearsOf(birth, today).map((year) => `${year.birthday} ${titleOf(year, '奶奶')}`)).toEqual(expected)
})

test('a photo stays at its age when the year of birth is corrected; one without an age stays in its year', () => {
  const [entered, corrected] = ['2023-03-01', '2024-03-01'].map((birth) => yearsOf(birth, '2026-12-20'))
  // The third year is age 2, on 2025-03-01. After the correction age 2 falls in 2026, while the
  // year 2025 belongs to age 1.
  const photo = newBirthdayPhoto(DbAppsCalendar.of({ uuid: 7 }), '奶奶', entered![2]!)
  const agesOf = () => corrected!.filter((year) => isOf(photo, '奶奶', year)).map(({ age }) => age)
  expect(agesOf()).toEqual([2])
  photo.removeAttr(CalendarEventAttr.birthdayAge)
  expect(agesOf()).toEqual([1])
})
