/*
 * Checks which values in the query of a picture's address are taken and where the standard ones
 * stay.
 */
import { expect, test } from 'vitest'
import { readSettings } from './settings.ts'

// Only the settings named here are compared. In the third case 9.5 isn't whole, 'x' is no number,
// and 'Light' differs from 'light' by its capital.
test.each([
  ['/a.svg', { duration: 20, alpha: 0.9, effect: 'default' }],
  ['/a.svg?t=3&alpha=0&pulseMin=0.95&moveX=-0.1', { alpha: 0, pulseMin: 0.95, moveX: -0.1, moveY: 0.03 }],
  ['/a.svg?duration=9.5&alpha=&left=x&animType=Light', { duration: 20, alpha: 0.9, left: -30, effect: 'default' }],
  // These would stop the picture, or turn it without end.
  ['/a.svg?duration=1&waveIntensity=0&animType=wave', { duration: 20, waveIntensity: 1.5, effect: 'wave' }],
])('%s', (address, settings) => {
  expect(readSettings(address)).toMatchObject(settings)
})
