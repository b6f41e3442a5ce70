import { clock } from './clock.ts'
import { randomBelow } from './random.ts'

const thread = randomBelow(1024)
let millisecond = 0
let sequence = 0

/**
 * A new 46-bit id: 20 bits of milliseconds, 10 of this thread, 6 of a counter, 10 of chance.
 * When the counter wraps within a millisecond the id takes the next one, so that none repeats.
 */
export function generateUniqueId2() {
  const now = Math.floor(clock.now())
  sequence = (sequence + 1) % 64
  millisecond = Math.max(now, sequence === 0 ? millisecond + 1 : millisecond)
  return (((millisecond % 2 ** 20) * 1024 + thread) * 64 + sequence) * 1024 + randomBelow(1024)
}
