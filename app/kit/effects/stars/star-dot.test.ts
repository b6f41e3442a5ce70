/*
 * Checks how a sky's stars are shared out among the sizes, and that no star visibly jumps.
 */
import { expect, test } from 'vitest'
import { newStars, StarDot } from './star-dot.ts'

test.each([
  [20, { giant: 1, large: 1, medium: 4, small: 8, tiny: 6 }],
  [30, { giant: 1, large: 2, medium: 6, small: 12, tiny: 9 }],
  [100, { giant: 2, large: 8, medium: 20, small: 40, tiny: 30 }],
])('%i stars are mostly small ones', (count, expected) => {
  const bySize = Object.groupBy(newStars(count), ({ size }) => size)
  expect(Object.fromEntries(Object.entries(bySize).map(([size, stars]) => [size, stars.length]))).toEqual(expected)
})

test('a star never changes its brightness or its place at once', () => {
  const star = new StarDot('tiny')
  for (let frame = 0; frame < 50_000; frame++) {
    const { brightness, x } = star
    star.move(1)
    // The fastest twinkling changes about 0.7 * π * 0.04 = 0.088 in a frame; the rest is room for
    // breathing.
    expect(Math.abs(star.brightness - brightness)).toBeLessThan(0.12)
    // A star may move only once it has all but faded out.
    if (star.x !== x) expect(brightness).toBeLessThan(0.02)
  }
})
