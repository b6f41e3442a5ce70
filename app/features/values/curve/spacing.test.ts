/*
 * Checks which dates of a chart keep their label and which points keep their value.
 */
import { expect, test } from 'vitest'
import { add } from '#app/base/time.ts'
import { datesBelow, valuesAbove } from './spacing.ts'

const days = (...days: number[]) => days.map((days) => add('2024-03-01 08:00:00.000000', { days }))
const upTo = (count: number) => days(...Array.from({ length: count }, (_, day) => day))

test.each([
  ['a week', upTo(7), upTo(7)],
  ['more', upTo(10), days(0, 7, 9)],
  ['a gap', days(0, 1, 2, 60), days(0, 60)],
  ['one moment', days(3, 3), days(3)],
])('dates below %s', (_, dates, named) => expect(datesBelow(dates)).toEqual(named))

// Nine days need 0.6 * 8/9 of a day between values, so all stay; 120 days with five values need
// 14.4.
test('values that would lie on each other are left out', () => {
  expect([...valuesAbove(upTo(9))]).toEqual(upTo(9))
  expect([...valuesAbove(days(0, 1, 60, 61, 120))]).toEqual(days(0, 60, 120))
})
