import { expect, test } from 'vitest'
import { toCompactString, toTrimmedString } from './numbers.ts'

test('short numbers', () => {
  expect([1023, 1024, 1536, 1048576, -5000].map(toCompactString)).toEqual([
    '1023',
    '1.0k+',
    '1.5k+',
    '1.0m+',
    '-5000',
  ])
  expect([2, 2.34, 0.04, 10.5].map(toTrimmedString)).toEqual(['2', '2.3', '0', '10.5'])
})
