/*
 * Checks what a number field keeps of typed text and which number it means, with full-width
 * characters and commas in both roles.
 */
import { expect, test } from 'vitest'
import { numberIn, readTyped, toPlainNumber } from './typed-numbers.ts'

// In "1,2,3" no comma stands before exactly three digits, so the first is the point and the rest
// is dropped.
test.each([
  ['13。8', '13.8', 13.8],
  ['１３．８', '13.8', 13.8],
  [' 34.2 ', '34.2', 34.2],
  ['3.', '3.', 3],
  ['.5', '.5', 0.5],
  ['5ml', '5', 5],
  ['13，8', '13,8', 13.8],
  ['3，500', '3,500', 3500],
  ['1,234,567.80', '1,234,567.80', 1234567.8],
  ['0,500', '0,500', 0.5],
  ['1,2,3', '1,2,3', 1.2],
  [',', ',', undefined],
  ['99999999999999999999', '999999999999999', 999999999999999],
  ['体重', '', undefined],
])('"%s" stays as "%s" and means %s', (typed, shown, number) => {
  expect([numberIn(typed), readTyped(typed)]).toEqual([shown, number])
})

test.each([['.5', '0.5'], ['，5', '0.5'], ['0120', '120'], ['0', '0'], ['0.50', '0.50']])('"%s" is stored as "%s"', (typed, plain) => {
  expect(toPlainNumber(typed)).toBe(plain)
})
