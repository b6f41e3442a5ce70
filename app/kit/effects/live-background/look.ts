import { swing } from '../painter.ts'
import type { LiveSettings } from './settings.ts'

/** Straight from 0 to 1 in one period, and back in the next. */
const there = (periods: number) => 1 - Math.abs(1 - (periods % 2))

/** Rests at both ends. */
const glide = (way: number) => (way < 0.5 ? 4 * way ** 3 : 1 - (2 - 2 * way) ** 3 / 2)

/** Of two periods that differ the same picture comes only seldom. */
const shorter = (duration: number) => Math.floor(duration * 0.85)

/** Where the three layers of a picture with depth are, in pixels, at a moment between 0 and 1. */
const paths = [circle, knot, spiral]

function circle(time: number) {
  const angle = 2 * Math.PI * time
  return [12 * Math.cos(angle), 12 * Math.sin(angle)] as const
}

function knot(time: number) {
  const angle = 2 * Math.PI * time
  return [-18 * Math.sin(angle + Math.PI / 4), 0.6 * 18 * Math.sin(2 * angle)] as const
}

function spiral(time: number) {
  const width = 25 * (1 - 0.15 * (Math.sin(2 * Math.PI * time) + 1))
  return [width * Math.cos(4 * Math.PI * time + Math.PI / 2), 0.6 * width * Math.sin(3 * Math.PI * time)] as const
}

/** Everything that moves, as the style's values at this moment. */
export function lookAt(seconds: number, settings: LiveSettings) {
  const { duration, moveX, moveY, pulseMin, pulseMax, scaleBase, scaleRange, parallaxFactor } = settings
  const main = seconds / duration
  const second = seconds / shorter(duration)
  const drift = 2 * glide(there(main)) - 1
  const phase = 2 * Math.PI * there(second)
  const pathOf = (layer: number, time: number) =>
    paths[layer]!(there(time)).map((way) => `${(way * (layer ? parallaxFactor : 1)).toFixed(2)}px`).join(' ')
  return {
    '--scale': scaleBase + scaleRange * swing(main),
    '--drift': `${100 * moveX * drift}% ${100 * moveY * drift}%`,
    '--veil': settings.alpha * (pulseMin + pulseMax * swing(main)),
    '--light-x': Math.sin(phase),
    '--light-y': Math.cos(phase),
    '--turn': `${phase / settings.waveIntensity}rad`,
    '--back': pathOf(0, main),
    '--middle': pathOf(1, main),
    '--front': pathOf(2, second),
  }
}

export const hueAt = (seconds: number, { duration, colorShift }: LiveSettings) =>
  colorShift * (2 * swing(seconds / shorter(duration)) - 1)
