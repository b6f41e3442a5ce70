const calm = matchMedia('(prefers-reduced-motion: reduce)')

/** Scrolls softly, except for whoever wants less motion. */
export const softly = (): ScrollBehavior => (calm.matches ? 'instant' : 'smooth')
