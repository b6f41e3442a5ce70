/*
 * Checks how one value is read as insets and as a rectangle.
 */
import { expect, test } from 'vitest'
import { toInsets, toRectangle } from './boxes.ts'

const box = (left: number, top: number, right: number, bottom: number) => ({ left, top, right, bottom })

// A side that is no number counts as 0, but a list of three is refused whole; ltrb wins over ltwh.
test.each([
  [8, box(8, 8, 8, 8), undefined],
  [[1, '2', 3, 'x'], box(1, 2, 3, 0), undefined],
  [[1, 2, 3], undefined, undefined],
  [{ ltwh: [1, 2, 3, 4] }, box(1, 2, 3, 4), box(1, 2, 4, 6)],
  [{ ltrb: [1, 2, 3, 4], ltwh: [0, 0, 0, 0] }, box(1, 2, 3, 4), box(1, 2, 3, 4)],
])('%j', (value, insets, rectangle) => {
  expect([toInsets(value), toRectangle(value)]).toEqual([insets, rectangle])
})
