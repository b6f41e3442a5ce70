/*
 * Checks 2026 in the generated table: the end is the midnight after the last day, so 9 days from
 * 02-15 end on 02-24.
 */
import { expect, test } from 'vitest'
import { calendarOfYear } from './holidays.ts'

test('a year brings its days off and its solar terms', () => {
  const { holiday, solar_terms } = calendarOfYear(2026)
  expect(holiday[1]).toEqual({
    name: '春节',
    start: '2026-02-15 00:00:00.000000',
    end: '2026-02-24 00:00:00.000000',
    days: 9,
    adjust: ['2026-02-15 00:00:00.000000'],
  })
  expect(solar_terms).toHaveLength(24)
  expect(solar_terms[6]).toMatchObject({ name: '清明', date: '2026-04-05' })
})
