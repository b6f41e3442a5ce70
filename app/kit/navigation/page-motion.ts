/*
 * Moves pages in and out as they open and close. Each motion pairs an outside keyframe with an
 * inside one, and entering runs from the first to the second while leaving runs the other way.
 * With a slide the page below shifts as well. Leaving starts from whatever inline transforms a
 * drag has set on the two pages.
 */
import { clock } from '#app/base/clock.ts'
import { animate } from '../motion.ts'
import { entriesIn, patience, type Entry, type Motion } from './entry.ts'

/** Where a page comes from and leaves to. */
const outside: Record<Motion, Keyframe> = {
  slide: { transform: 'translateX(100%)' },
  rise: { transform: 'translateY(100%)' },
  reveal: { clipPath: 'circle(0 at 50% 100%)' },
  grow: { opacity: 0, transform: 'scale(0)' },
  bloom: { opacity: 0, transform: 'scale(0.8)' },
  none: {},
}

const inside: Record<Motion, Keyframe> = {
  slide: { transform: 'none' },
  rise: { transform: 'none' },
  reveal: { clipPath: 'circle(150% at 50% 100%)' },
  grow: { opacity: 1, transform: 'none' },
  bloom: { opacity: 1, transform: 'none' },
  none: {},
}

/** A page that rises is there sooner; it sinks as it rose. */
function paceOf(motion: Motion, curve: string): [duration?: number, curve?: string] {
  // An empty answer leaves duration and curve to the defaults of `animate`; grow and bloom ignore
  // the caller's curve.
  if (motion === 'rise') return [250, curve]
  return motion === 'grow' || motion === 'bloom' ? [500, 'ease-in-out'] : []
}

/**
 * A share of 1 gives -25%, 0.5 gives -12.5%, and 0 puts the page below back in place.
 */
export const aside = (share: number): Keyframe => ({ transform: `translateX(${-25 * share}%)` })

const motionOf = ({ place: { motion = 'slide' } }: Entry) => motion

export const pageBelow = (page: Element) => {
  const below = page.previousElementSibling
  return below?.classList.contains('page') ? below : undefined
}

const isFirst = (entry: Entry) => entriesIn(entry.place.outlet)[0] === entry

/**
 * Relies on ids that grow with each new entry of the same outlet.
 */
const wasReplaced = (entry: Entry) => entriesIn(entry.place.outlet).some(({ id }) => id > entry.id)

export async function enterPage(page: Element, entry: Entry) {
  const motion = motionOf(entry)
  if (motion === 'none' || isFirst(entry)) return
  const below = pageBelow(page)
  if (below && motion === 'slide') animate(below, aside(0), aside(1))
  await animate(page, outside[motion], inside[motion], ...paceOf(motion, 'ease-in'))
}

/** Goes on from where a finger has left the page. */
export async function leavePage(page: Element, entry: Entry) {
  const motion = motionOf(entry)
  // It stays until the other one lies on it.
  if (wasReplaced(entry)) return clock.sleep(motion === 'none' ? patience : 350)
  if (motion === 'none') return
  const { transform } = (page as HTMLElement).style
  const below = pageBelow(page) as HTMLElement | undefined
  // The inline transform must be read before the next line removes it; without a drag the page
  // below starts at -25%.
  if (below && motion === 'slide') animate(below, { transform: below.style.transform || aside(1).transform! }, aside(0))
  below?.style.removeProperty('transform')
  await animate(page, transform ? { transform } : inside[motion], outside[motion], ...paceOf(motion, 'ease-out'))
}
