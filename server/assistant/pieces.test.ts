/*
 * Checks that `writing` loses no text and that its pauses stay within ten seconds in total.
 */
import { Readable } from 'node:stream'
import { expect, test } from 'vitest'
import { realWorld, type World } from '../world.ts'
import { writing } from './pieces.ts'

test('a long answer is written within seconds, whether it comes as a whole or in many large pieces', async () => {
  const sentence = '今天去了公园散步，宝宝很开心。'
  for (const pieces of [[sentence.repeat(500)], Array.from({ length: 500 }, () => sentence)]) {
    let waited = 0
    // Adds up the pauses and runs on at once. The whole text of 7500 characters makes 100 pieces
    // of 75, so 100 pauses of 80 ms: 8 seconds.
    const after: World['after'] = (milliseconds, run) => ((waited += milliseconds), run(), () => {})
    const written = await Array.fromAsync(writing({ ...realWorld, after }, Readable.from(pieces)))
    expect(written.join('')).toBe(sentence.repeat(500))
    expect(waited).toBeLessThanOrEqual(10_000)
  }
})
