/** Scrolls softly, except for whoever wants less motion. */
export const softly = (): ScrollBehavior =>
  matchMedia('(prefers-reduced-motion: reduce)').matches ? 'instant' : 'smooth'
