import { getColor, toCss } from '#app/base/colors.ts'

/** Grounds for pages that users write: the theme's pastel colours as records keep them, light and dark. */
const grounds = [
  ['0xffffc1cc', '0xff996673'],
  ['0xffe1c1ff', '0xff856699'],
  ['0xffc1ffc1', '0xff699969'],
  ['0xffffe4c4', '0xff998569'],
  ['0xfffff4c4', '0xff999169'],
  ['0xffc1e1ff', '0xff698599'],
] as const

/** Nothing behind the last one. */
export const pageGround = (index: number, isDark: boolean): string | undefined => grounds[index]?.[isDark ? 1 : 0]

export const groundIndex = (color = '') => grounds.findIndex((pair) => (pair as readonly string[]).includes(color))

/** A page that was written by day is dark at night, so that its text can be read. */
export function cssOfGround(color: string | undefined) {
  const index = groundIndex(color)
  return index >= 0 ? `var(--macaron-${index})` : toCss(getColor(color))
}
