/*
 * Checks on which side of its anchor a menu opens and how it is kept on the screen.
 */
import { expect, test } from 'vitest'
import { placeMenu } from './place-menu.ts'

const menu = { width: 160, height: 200 }
const screen = { width: 390, height: 800 }

// In the second row 330 is past 195 and 700 past 400, so left is 330 - 160 = 170 and top is 700 -
// 200 - 5 = 495.
test.each([
  ['below, left edges aligned', [20, 60], [20, 109]],
  ['above, ending where it begins, in the lower right', [330, 700], [170, 495]],
  ['left-aligned in the very middle, and above', [195, 400], [195, 195]],
  ['within the screen at its left edge', [-30, 100], [0, 149]],
  ['within the screen at its right edge', [196, 0], [36, 49]],
])('a menu opens %s', (_, [left, top], expected) => {
  const place = placeMenu({ left: left!, top: top!, width: 44, height: 44 }, menu, screen)
  expect([place.left, place.top]).toEqual(expected)
})

test('a menu higher than the room above the keypad begins at the top', () => {
  // 120 is past half of 150, so top would be 120 - 200 - 5 = -85 and is raised to 0.
  const place = placeMenu({ left: 0, top: 120, width: 44, height: 44 }, menu, { width: 390, height: 150 })
  expect(place.top).toBe(0)
})
