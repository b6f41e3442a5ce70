import type { DragHandler } from '../gesture.ts'

const scrollsSideways = (element: Element) =>
  element.scrollWidth > element.clientWidth && /auto|scroll/.test(getComputedStyle(element).overflowX)

function wantsSideways(target: Element) {
  if (target.closest('input, textarea, [contenteditable=true]')) return true
  for (let element: Element | null = target; element; element = element.parentElement) {
    if (scrollsSideways(element)) return true
  }
  return false
}

/** Takes the sideways drags that nothing else wants: the browser would leave the page with them. */
export const browserSwipe: DragHandler = {
  claims: ({ dx, dy, target }) => Math.abs(dx) > Math.abs(dy) && !wantsSideways(target),
  move() {},
  end() {},
}
