/*
 * Checks where Columns puts items, given their heights, and what it does about one whose height is
 * unknown.
 */
import { expect, test } from 'vitest'
import { Columns } from './columns.ts'

function arrange(columns: Columns, heights: Record<string, number>) {
  for (const [key, height] of Object.entries(heights)) columns.measure(key, height)
  const { spots } = columns.arrange(Object.keys(heights))
  return spots.map(({ column, top }) => [column, top])
}

test('an item goes under the shorter column, on equal ones to the left, and stays there', () => {
  const columns = new Columns(2, 5)
  const heights = { a: 100, b: 40, c: 55, d: 20, e: 10 }
  // With gaps of 5, a ends at 105 and b at 45. So c goes to the right and ends at 105 too, and d
  // takes the left of two equal columns.
  const before = [[0, 0], [1, 0], [1, 45], [0, 105], [1, 105]]
  expect(arrange(columns, heights)).toEqual(before)
  // Now c ends at 465, and e stays under it although the left column ends at 130.
  expect(arrange(columns, { ...heights, b: 400 })).toEqual([[0, 0], [1, 0], [1, 405], [0, 105], [1, 465]])
})

test('what lies behind an unmeasured item waits for it', () => {
  const columns = new Columns(2, 5)
  columns.measure('a', 10)
  columns.measure('c', 10)
  expect(columns.arrange(['a', 'b', 'c']).spots).toHaveLength(1)
})
