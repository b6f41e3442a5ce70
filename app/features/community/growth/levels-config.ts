/*
 * Derives the colours of a level's badge from one base colour; only the name, which stands on that
 * colour, is a fixed white.
 */
import { toVisualAlpha } from '#app/base/colors.ts'
import { levelColor } from '#app/kit/theme/level-colors.ts'

/** The colours of a level's badge. */
export const LevelsConfig = {
  getConfig(level: number, isDark: boolean) {
    const base = levelColor(level, isDark)
    // The fill is stronger on dark, 0.6 against 0.2.
    return {
      levelTextColor: base,
      levelFillColor: toVisualAlpha(base, isDark ? 0.6 : 0.2),
      levelBorderColor: base,
      nameFillColor: base,
      nameBorderColor: base,
      nameTextColor: 0xffffffff,
    }
  },
}
