/*
 * Reads the SVG path back into numbers and compares them with the heights it was made from.
 */
import { expect, test } from 'vitest'
import { curveThrough } from './curves.ts'

test('a curve bends between its points and never swings beyond them', () => {
  const heights = [0, 0, 280, 45, 66, 66, 9, 120]
  const steps = curveThrough(heights.map((y, x) => ({ x, y }))).split('C').slice(1)
  const bends = steps.map((step) => step.split(' ').map(Number))
  expect(bends.map(([, , , , x, y]) => [x, y])).toEqual(heights.slice(1).map((y, index) => [index + 1, y]))
  // A cubic curve stays within the hull of its four points, so it is enough that both bends lie
  // between the heights of the step's ends.
  for (const [index, [, first, , second]] of bends.entries()) {
    const [low, high] = [heights[index]!, heights[index + 1]!].sort((a, b) => a - b)
    for (const bend of [first!, second!]) expect(bend >= low! && bend <= high!).toBe(true)
  }
})
