/*
 * Checks which inputs are read as a time of day, and that one can be set on a given day.
 */
import { expect, test } from 'vitest'
import { atTimeOfDay, toTimeOfDay } from './time-of-day.ts'

// Text without a valid time becomes midnight, while a map without one gives undefined, as no
// default is passed.
test.each([
  [' 7:05 ', { hour: 7, minute: 5 }],
  ['7', { hour: 0, minute: 0 }],
  ['24:00', { hour: 0, minute: 0 }],
  [
    { hour: 23, minute: 59 },
    { hour: 23, minute: 59 },
  ],
  [{ hour: 23 }, undefined],
  [{ hour: 7, minute: 99 }, undefined],
  [null, undefined],
])('%j', (value, expected) => {
  expect(toTimeOfDay(value)).toEqual(expected)
})

test('a day at a time', () => {
  expect(atTimeOfDay('2024-03-05 23:30:11.000001', { hour: 7, minute: 5 })).toBe('2024-03-05 07:05:00.000000')
})
