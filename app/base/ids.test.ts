/*
 * Draws ids with clock and chance both held still, so that only the counter and the milliseconds
 * it borrows can tell them apart.
 */
import { afterEach, expect, test } from 'vitest'
import { setClock } from './clock.ts'
import { generateUniqueId2 } from './ids.ts'
import { ManualClock } from './manual-clock.ts'
import { setRandom } from './random.ts'

afterEach(() => {
  setClock()
  setRandom()
})

test('a thousand ids of one millisecond differ even without luck, and stay below 2^46', () => {
  setClock(new ManualClock('2024-03-05T08:00'))
  setRandom(() => 0.999)
  // In 1000 calls the 64-step counter wraps at least 15 times, and each wrap moves the millisecond
  // on by one.
  const ids = new Set(Array.from({ length: 1000 }, generateUniqueId2))
  expect(ids.size).toBe(1000)
  expect(Math.max(...ids)).toBeLessThan(2 ** 46)
})
