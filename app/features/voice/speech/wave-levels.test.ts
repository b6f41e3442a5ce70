import { expect, test } from 'vitest'
import { convertToSamples } from './wave-levels.ts'

const sound = (loudness: (at: number) => number) =>
  new Uint8Array(Int16Array.from({ length: 1600 }, (_, at) => loudness(at / 1600) * (at % 2 ? 1 : -1)).buffer)

test.each([
  ['a whisper of noise is silence', () => 99, [0, 0, 0]],
  ['the loudest part is full, faint ones are nothing', (at: number) => (at < 0.2 ? 1000 : at < 0.8 ? 5000 : 20_000), [0, 0.25, 1]],
])('%s', (_, loudness, [start, middle, end]) => {
  const levels = convertToSamples(sound(loudness))
  expect([levels.length, levels[0], levels[12], levels[24]]).toEqual([25, start, middle, end])
})
