import { toInteger, toReal } from '#app/base/json.ts'
import { toUrlParams } from '#app/base/url-params.ts'

const effects = ['light', 'wave', 'parallax', 'colorShift', 'combined'] as const
export type Effect = (typeof effects)[number] | 'default'

/** What the query of a picture's address may say of its motion. */
const numbers = {
  /** Seconds, whole ones. */
  duration: 20,
  /** How much of the page's colour lies over the picture. */
  alpha: 0.9,
  left: -30,
  top: 0,
  bottom: 0,
  right: 0,
  pulseMin: 0.85,
  pulseMax: 0.15,
  scaleBase: 1.05,
  scaleRange: 0.05,
  /** Shares of the picture's own size. */
  moveX: 0.03,
  moveY: 0.03,
  lightIntensity: 0.25,
  waveIntensity: 1.5,
  parallaxFactor: 2,
  /** Radians. */
  colorShift: 0.15,
}
export type LiveSettings = typeof numbers & { effect: Effect }

/** What isn't there, can't be read or would stop the picture stays as it is without it. */
export function readSettings(address: string): LiveSettings {
  const given = toUrlParams(address)
  const read = (name: string, standard: number) => {
    const value = name === 'duration' ? toInteger(given[name]) : toReal(given[name])
    const isUsable = name === 'duration' ? value! > 1 : name !== 'waveIntensity' || value !== 0
    return isUsable ? (value ?? standard) : standard
  }
  const known = Object.entries(numbers).map(([name, standard]) => [name, read(name, standard)])
  return { ...Object.fromEntries(known), effect: effects.find((name) => name === given.animType) ?? 'default' }
}
