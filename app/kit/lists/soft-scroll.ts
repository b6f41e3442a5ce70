import { isCalm } from '../motion.ts'

/** Scrolls softly, except for whoever wants less motion. */
export const softly = (): ScrollBehavior => (isCalm() ? 'instant' : 'smooth')
