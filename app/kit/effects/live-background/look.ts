/*
 * Works out how each layer of a live picture looks at any point of its motion. The settings are
 * bound once into functions that take a way from 0 to 1 and return a keyframe, each paired with
 * its duration. The curves hold no state, so the same way gives the same look. Only the hue is
 * asked for by seconds.
 */
import { swing } from '../painter.ts'
import type { LiveSettings } from './settings.ts'

/** What moves one layer of the picture: there in so many seconds, and then back. */
export interface Motion {
  seconds: number
  /** The layer's style on its way from 0 to 1. */
  lookAt(way: number): Keyframe
}

/** Rests at both ends. */
const glide = (way: number) => (way < 0.5 ? 4 * way ** 3 : 1 - (2 - 2 * way) ** 3 / 2)

/** Of two durations that differ the same picture comes only seldom. */
const shorter = (duration: number) => Math.floor(duration * 0.85)

const pixels = (...place: number[]) => place.map((length) => `${length.toFixed(2)}px`).join(' ')

/**
 * Begins and ends at the same place, 12 pixels to the right; a quarter of the way gives '0.00px
 * 12.00px'.
 */
function circle(way: number) {
  const angle = 2 * Math.PI * way
  return pixels(12 * Math.cos(angle), 12 * Math.sin(angle))
}

/**
 * Swings up and down twice for each swing sideways. A depth of 2 reaches 36 pixels to either side
 * and 21.6 up or down.
 */
function knot(way: number, depth: number) {
  const angle = 2 * Math.PI * way
  return pixels(-18 * depth * Math.sin(angle + Math.PI / 4), 0.6 * 18 * depth * Math.sin(2 * angle))
}

function spiral(way: number, depth: number) {
  // The width breathes between the full 25 pixels per depth and 70 percent of them: from 50 down
  // to 35 for a depth of 2. Both ends of the way lie in the centre.
  const width = 25 * depth * (1 - 0.15 * (Math.sin(2 * Math.PI * way) + 1))
  return pixels(width * Math.cos(4 * Math.PI * way + Math.PI / 2), 0.6 * width * Math.sin(3 * Math.PI * way))
}

/** Of every layer that a picture may have. */
export function motionsOf({ duration, ...settings }: LiveSettings) {
  const { alpha, moveX, moveY, pulseMin, pulseMax, scaleBase, scaleRange, parallaxFactor, waveIntensity } = settings
  // With a duration of 20, long layers take 20 seconds and short ones 17.
  const long = (lookAt: Motion['lookAt']): Motion => ({ seconds: duration, lookAt })
  const short = (lookAt: Motion['lookAt']): Motion => ({ seconds: shorter(duration), lookAt })
  // The two are a quarter turn apart, which leads the light around the middle of the page: at 0 it
  // is half a page height below, at 0.25 half a page width to the right.
  const [sideways, upwards] = [(way: number) => Math.sin(2 * Math.PI * way), (way: number) => Math.cos(2 * Math.PI * way)]
  // Runs from -100 to 100 and passes 0 halfway, so a moveX of 0.03 takes the sheet from -3% to 3%
  // of its own width.
  const drift = (way: number) => 100 * (2 * glide(way) - 1)
  return {
    sheet: long((way) => ({ translate: `${moveX * drift(way)}% ${moveY * drift(way)}%` })),
    picture: long((way) => ({ scale: scaleBase + scaleRange * swing(way) })),
    veil: long((way) => ({ opacity: alpha * (pulseMin + pulseMax * swing(way)) })),
    light: short((way) => ({ translate: `calc(${50 * sideways(way)}cqw - 50%) calc(${50 * upwards(way)}cqh - 50%)` })),
    wave: short((way) => ({
      transform: `translate(-50%, -50%) rotate(${(2 * Math.PI * way) / waveIntensity}rad) translateX(${5 * sideways(way)}%)`,
    })),
    back: long((way) => ({ translate: circle(way) })),
    stripe: long((way) => ({ translate: knot(way, parallaxFactor) })),
    spot: short((way) => ({ translate: spiral(way, parallaxFactor) })),
  }
}

/**
 * Keeps the pace of the short layers: with a duration of 20, a way of 1 is reached after 17
 * seconds. The result is in radians, as colorShift is.
 */
export const hueAt = (seconds: number, { duration, colorShift }: LiveSettings) =>
  colorShift * (2 * swing(seconds / shorter(duration)) - 1)
