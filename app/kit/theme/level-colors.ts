import type { Color } from '#app/base/colors.ts'
import { clamp } from '#app/base/numbers.ts'

/** What stands behind a user's name, level by level. */
const light: Color[] = [
  ...[0xfffe697a, 0xfffe697a, 0xfffe8969, 0xfffeaf69, 0xffc3d98f, 0xff86d782, 0xff70ce8e, 0xff70ceb5, 0xff85e1f3, 0xff65c6d9],
  ...[0xff659bd9, 0xff82adff, 0xff6570d9, 0xff8a80ff, 0xff8265d9, 0xff9165d9, 0xffb665d9, 0xffd965b4, 0xffff8fd8, 0xff8cecff],
]
const dark: Color[] = [
  ...[0xffd14554, 0xffd14554, 0xffd16b45, 0xffd18f45, 0xff9fb36c, 0xff62b35f, 0xff4faa6c, 0xff4faa95, 0xff64bdd0, 0xff4aa2b5],
  ...[0xff4578b5, 0xff6189d9, 0xff4d5bb5, 0xff675cc9, 0xff624cb5, 0xff714cb5, 0xff914cb5, 0xffb54c90, 0xffd96eb4, 0xff6bbfd9],
]

/** Whoever is above the last level keeps its colour. */
export function levelColor(level: number, isDark: boolean): Color {
  const colors = isDark ? dark : light
  return colors[clamp(level, 1, colors.length) - 1]!
}
