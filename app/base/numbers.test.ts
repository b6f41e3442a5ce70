/*
 * Pins down how numbers are shortened and rounded for display.
 */
import { expect, test } from 'vitest'
import { toCompactString, toDecimalText, toShortest, toTrimmedString, toTwoDecimals } from './numbers.ts'

test('short numbers', () => {
  // A negative count is below every step, so it gets no unit.
  expect([1023, 1024, 1536, 1048576, -5000].map(toCompactString)).toEqual([
    '1023',
    '1.0k+',
    '1.5k+',
    '1.0m+',
    '-5000',
  ])
})

// The first sum may fall just short of 5. 64.25 is exact in binary, and `toFixed` takes the upper
// of two equally near texts.
test.each([
  [4.35 + 0.1 + 0.55, ['5', '5', '5', '5.0']],
  [64.25, ['64.3', '64.25', '64.25', '64.25']],
  [12.5, ['12.5', '12.50', '12.5', '12.5']],
  [0.04, ['0', '0.04', '0.04', '0.04']],
])('%f in its four texts', (value, texts) => {
  expect([toTrimmedString, toTwoDecimals, toShortest, toDecimalText].map((write) => write(value))).toEqual(texts)
})
