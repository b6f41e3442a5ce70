/*
 * Checks the geometry of `Crop` without a view: the first cut, the limits that keep the frame
 * filled, and the way a drag moves a turned picture.
 */
import { expect, test } from 'vitest'
import { Crop } from './crop.ts'

const screen = { width: 390, height: 600 }

/**
 * `fit` must come before any move, since the scale depends on the screen. Here a square frame is
 * 350 wide: 390 less two margins of 20.
 */
function cropOf(width: number, height: number, aspectRatio = 1) {
  const crop = new Crop({ width, height }, aspectRatio)
  crop.fit(screen)
  return crop
}

const move = { dx: 0, dy: 0, growth: 1, at: { x: 0, y: 0 }, count: 1 }

test.each([
  ['wide', 4000, 500, 1, { x: 2000, y: 250, width: 500, height: 500 }],
  ['tall', 500, 4000, 1, { x: 250, y: 2000, width: 500, height: 500 }],
  ['of another form', 3000, 3000, 0.75, { x: 1500, y: 1500, width: 2250, height: 3000 }],
])('as much as possible of a %s picture is kept at first', (_, width, height, ratio, cut) => {
  expect(cropOf(width, height, ratio).cut).toMatchObject(cut)
})

test('the frame is never left empty, however the picture is turned, moved and zoomed', () => {
  const crop = cropOf(1000, 600)
  // Growth 0.1 and 99 go past both ends of the zoom, which stays between 1 and 8.
  for (const [angle, growth, dx, dy] of [[45, 1, 900, 0], [-30, 3, 0, -900], [10, 0.1, -900, 900], [0, 99, 900, 900]] as const) {
    crop.hold({ x: 0, y: 0 })
    crop.turnTo(angle)
    crop.move({ ...move, growth, dx, dy, at: { x: dx, y: dy } })
    crop.release()
    const { x, y, width, height } = crop.cut
    // `cut.angle` is the negated slider angle, so negating it again gives the turn by which the
    // corners lie around the middle.
    const turn = (-crop.cut.angle * Math.PI) / 180
    for (const [right, down] of [[-1, -1], [1, -1], [-1, 1], [1, 1]] as const) {
      const [across, along] = [(right * width) / 2, (down * height) / 2]
      const corner = [x + across * Math.cos(turn) - along * Math.sin(turn), y + across * Math.sin(turn) + along * Math.cos(turn)]
      expect(corner[0]).toBeGreaterThan(-0.001)
      expect(corner[0]).toBeLessThan(1000.001)
      expect(corner[1]).toBeGreaterThan(-0.001)
      expect(corner[1]).toBeLessThan(600.001)
    }
  }
})

test('the picture follows the finger, also when it is turned', () => {
  const crop = cropOf(1000, 1000)
  crop.hold({ x: 0, y: 0 })
  crop.turnTo(45)
  // At zoom 1 a square turned by 45 degrees leaves no room to move; zooming first makes some.
  crop.move({ ...move, growth: 4, count: 2 })
  const { x, y } = crop
  crop.move({ ...move, dx: 10, at: { x: 10, y: 0 } })
  const way = 10 / crop.scale / Math.SQRT2
  expect(crop.x).toBeCloseTo(x - way)
  expect(crop.y).toBeCloseTo(y - way)
})
