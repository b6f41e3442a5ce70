/*
 * Turns a drag from the left edge into going back. While the finger moves, inline transforms place
 * both the page and the one below it; at the end the entry is either asked to close or the page
 * slides back to rest.
 */
import type { Cancel } from '#app/base/lifetime.ts'
import { onDrag, type Drag } from '../gesture.ts'
import { animate } from '../motion.ts'
import { isLastPage, type Entry } from './entry.ts'
import { aside, pageBelow } from './page-motion.ts'

const edge = 28

/** A page follows the finger from the left edge, and goes when it is let go beyond the middle or with a flick. */
export function swipeBack(page: HTMLElement, entry: Entry): Cancel {
  const below = () => pageBelow(page) as HTMLElement | undefined
  const moveTo = (x: number) => {
    page.style.transform = `translateX(${x}px)`
    if (below()) below()!.style.transform = aside(1 - x / page.clientWidth).transform as string
  }
  const isFromEdge = ({ startX, dx, dy }: Drag) =>
    startX - page.parentElement!.getBoundingClientRect().left < edge && dx > Math.abs(dy)
  return onDrag(page, {
    claims: (drag) => entry.place.backSwipe !== false && !entry.place.outlet && !isLastPage() && isFromEdge(drag),
    move: ({ dx }) => moveTo(Math.max(dx, 0)),
    async end({ dx, speedX }) {
      // On a page 400 wide, 40 at speed 0.6 is enough, while 210 at speed -0.6 counts as thrown
      // back.
      const isMeant = speedX > 0.5 || (dx > page.clientWidth / 2 && speedX > -0.5)
      // The transforms stay after a granted close, because `leavePage` goes on from them.
      if (isMeant && (await entry.requestClose())) return
      const { transform } = page.style
      for (const element of [page, below()]) element?.style.removeProperty('transform')
      await animate(page, { transform }, { transform: 'none' }, 250)
    },
  })
}
