import type { EnumOf } from '#app/base/enums.ts'

/** How much was recorded on a day. */
export const HeatIntensity = {
  none: 'None',
  low: 'Low',
  medium: 'Medium',
  high: 'High',
  veryHigh: 'VeryHigh',
} as const
export type HeatIntensity = EnumOf<typeof HeatIntensity>

const colours: Record<HeatIntensity, string> = {
  None: 'var(--heat-none)',
  Low: 'var(--heat-low)',
  Medium: 'var(--heat-medium)',
  High: 'var(--heat-high)',
  VeryHigh: 'var(--heat-very-high)',
}

/** For CSS, in the theme of the element it colours. */
export const getColorForIntensity = (intensity: HeatIntensity) => colours[intensity]

/** Two records more make a day hotter by one step. */
export function intensityOf(count: number): HeatIntensity {
  const levels = Object.values(HeatIntensity)
  return levels[Math.min(Math.ceil(count / 2), levels.length - 1)]!
}
