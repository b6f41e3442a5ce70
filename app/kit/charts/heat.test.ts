/*
 * Checks the steps from a count to a heat: 3 is rounded up to step 2, medium.
 */
import { expect, test } from 'vitest'
import { HeatIntensity, intensityOf } from './heat.ts'

test('a day grows hotter with every second record', () => {
  const { none, low, medium, high, veryHigh } = HeatIntensity
  expect([0, 1, 2, 3, 4, 5, 6, 7, 50].map(intensityOf)).toEqual([none, low, low, medium, medium, high, high, veryHigh, veryHigh])
})
