/*
 * Pins all four formulas for `ac` 30 and `fl` 6; the last row's explicit undefined overwrites the
 * default `ac`.
 */
import { expect, test } from 'vitest'
import { fetalWeightOf } from './hadlock.ts'

test.each([
  [{}, '2143.3841'],
  [{ bpd: 8.5 }, '2169.7016'],
  [{ hc: 30 }, '2099.9067'],
  [{ bpd: 8.5, hc: 30 }, '2129.8548'],
  [{ bpd: 8.5, hc: 30, ac: undefined }, undefined],
])('with %j the formula for it gives %s grams', (scan, grams) => {
  expect(fetalWeightOf({ ac: 30, fl: 6, ...scan })?.toFixed(4)).toBe(grams)
})
