export interface PieSection {
  /** For whoever doesn't see it. */
  name: string
  value: number
  colour: string
  /** Written on it where there is room. */
  words?: string
}

/** The share up to which a section has no room for its words. */
export const narrow = 0.07

/** Where each section begins, and how much of the circle is its; nothing is left of sections without a value. */
export function slicesOf<Section extends PieSection>(sections: readonly Section[]) {
  const filled = sections.filter(({ value }) => value > 0)
  const total = filled.reduce((sum, { value }) => sum + value, 0)
  let start = 0
  return filled.map((section) => {
    const share = section.value / total
    start += share
    return { ...section, share, start: start - share }
  })
}
