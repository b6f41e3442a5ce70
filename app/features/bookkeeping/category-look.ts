import { isLight, toCss } from '#app/base/colors.ts'
import type { DbTags } from '#app/data/tag/db-tags.ts'

/** The category's colour, and one that is read on it, as custom properties. */
export function lookOf(category: DbTags | undefined, otherwise = 'var(--grey-1)') {
  const color = category?.getColor()
  return {
    '--ink': color === undefined ? otherwise : toCss(color),
    '--on-ink': color !== undefined && isLight(color) ? 'var(--darkroom)' : 'var(--on-picture)',
  }
}
