import type { DragHandler } from '../gesture.ts'
import { animate } from '../motion.ts'

/** A sheet goes down with the finger, but only where there is nothing left to scroll back. */
export const pullDown = (panel: HTMLElement, close: () => Promise<boolean>): DragHandler => ({
  claims: ({ dx, dy, target }) => dy > Math.abs(dx) && isScrolledToTop(target, panel),
  move({ dy }) {
    panel.style.transform = `translateY(${Math.max(dy, 0)}px)`
  },
  async end({ dy, speedY }) {
    const isMeant = speedY > 0.5 || (dy > panel.clientHeight / 2 && speedY > -0.5)
    if (isMeant && (await close())) return
    const { transform } = panel.style
    panel.style.removeProperty('transform')
    await animate(panel, { transform }, { transform: 'none' }, 250)
  },
})

/** Whether nothing between these two can be scrolled back. */
export function isScrolledToTop(from: Element, until: Element) {
  for (let element: Element | null = from; element && element !== until; element = element.parentElement) {
    if (element.scrollTop > 0) return false
  }
  return true
}
