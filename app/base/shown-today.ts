import { today, type Day } from './time.ts'

let read = today

/** Today, for what pages say of other days: they say it anew after midnight. */
export const shownToday = (): Day => read()

/** The page sets one that it follows. */
export const setShownToday = (followed: () => Day) => (read = followed)
