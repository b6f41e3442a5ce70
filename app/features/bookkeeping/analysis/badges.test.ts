/*
 * Places badges for one, three and eleven slices and checks each side of the ring by itself,
 * because badges left and right cannot collide.
 */
import { expect, test } from 'vitest'
import { slicesOf } from '#app/kit/charts/slices.ts'
import { placeBadges } from './badges.ts'

test.each([[[1]], [[50, 30, 20]], [[60, 9, 8, 6, 5, 4, 3, 2, 1, 1, 1]]])('the badges beside %o never meet, nor leave their place', (values) => {
  const slices = slicesOf(values.map((value) => ({ name: '', colour: '', value })))
  const badges = placeBadges(slices, { radius: 60, height: 200, step: 30 })
  expect(badges.length).toBeGreaterThanOrEqual(Math.min(values.length, 6))
  for (const side of Object.values(Object.groupBy(badges, ({ rim }) => String(rim.x < 0)))) {
    const heights = side!.map(({ y }) => y)
    // A badge of step 30 centred at 85 reaches 100, half the height.
    expect(Math.max(...heights.map(Math.abs))).toBeLessThanOrEqual(85)
    for (const [index, y] of heights.slice(1).entries()) expect(y - heights[index]!).toBeGreaterThanOrEqual(30)
  }
})
