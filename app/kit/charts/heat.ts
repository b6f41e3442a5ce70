import type { EnumOf } from '#app/base/enums.ts'

/** How much there was of something on a day. */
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

const levels = Object.values(HeatIntensity)

const levelOf = (step: number) => levels[Math.min(step, levels.length - 1)]!

/** Two more make a day hotter by one step. */
export const intensityOf = (count: number) => levelOf(Math.ceil(count / 2))

/** Of the most that a day had: each quarter is a step. */
export const intensityOfShare = (share: number) => levelOf(1 + Math.floor(share * 4))
