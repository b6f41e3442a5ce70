import type { DragHandler } from '../gesture.ts'

/** Whether there is anything left to scroll to in the direction of the finger. */
function scrollsSideways(element: Element, dx: number) {
  const room = element.scrollWidth - element.clientWidth
  const isRoomLeft = dx > 0 ? element.scrollLeft > 0 : element.scrollLeft < room - 1
  return room > 0 && isRoomLeft && /auto|scroll/.test(getComputedStyle(element).overflowX)
}

function wantsSideways(target: Element, dx: number) {
  if (target.closest('input, textarea, [contenteditable=true]')) return true
  for (let element: Element | null = target; element; element = element.parentElement) {
    if (scrollsSideways(element, dx)) return true
  }
  return false
}

/** Takes the sideways drags that nothing else wants: the browser would leave the page with them. */
export const browserSwipe: DragHandler = {
  claims: ({ dx, dy, target }) => Math.abs(dx) > Math.abs(dy) && !wantsSideways(target, dx),
  move() {},
  end() {},
}
