import { clock } from '#app/base/clock.ts'
import type { Cancel } from '#app/base/lifetime.ts'

export interface Drag {
  startX: number
  startY: number
  dx: number
  dy: number
  /** Pixels in a millisecond. */
  speedX: number
  speedY: number
  target: Element
  /** The browser scrolls nothing with it. */
  isMouse: boolean
}

export interface DragHandler {
  /** Asked once, when the direction is clear; what lies inside is asked before what lies around it. */
  claims(drag: Drag): boolean
  move(drag: Drag): void
  end(drag: Drag): void
}

const slop = 6

/** A drag belongs to one handler or to the browser's scrolling, never to both. */
let owner: DragHandler | undefined

type Press = TouchEvent | MouseEvent

const pointOf = (event: Press) => ('changedTouches' in event ? event.changedTouches[0]! : event)

const moves = ['touchmove', 'mousemove'] as const
const ends = ['touchend', 'touchcancel', 'mouseup'] as const

export function onDrag(element: HTMLElement, handler: DragHandler): Cancel {
  const begin = (event: Press) => follow(event, handler)
  element.addEventListener('touchstart', begin, { passive: true })
  element.addEventListener('mousedown', begin)
  return () => {
    element.removeEventListener('touchstart', begin)
    element.removeEventListener('mousedown', begin)
  }
}

function follow(start: Press, handler: DragHandler) {
  const { clientX: startX, clientY: startY } = pointOf(start)
  const target = start.target as Element
  const isMouse = !('changedTouches' in start)
  const drag: Drag = { startX, startY, dx: 0, dy: 0, speedX: 0, speedY: 0, target, isMouse }
  const listening = new AbortController()
  let time = start.timeStamp

  const move = (event: Press) => {
    measure(drag, event, event.timeStamp - time)
    time = event.timeStamp
    if (Math.hypot(drag.dx, drag.dy) < slop) return
    if (!owner && event.cancelable && handler.claims(drag)) owner = handler
    if (owner !== handler) return listening.abort()
    event.preventDefault()
    handler.move(drag)
  }
  const end = () => {
    listening.abort()
    if (owner !== handler) return
    owner = undefined
    refuseClick()
    handler.end(drag)
  }
  const { signal } = listening
  // A touch is told to where it began, even when that has left the page; a mouse to wherever it is.
  const source = isMouse ? window : target
  for (const type of moves) source.addEventListener(type, move as EventListener, { passive: false, signal })
  for (const type of ends) source.addEventListener(type, end, { signal })
}

/** A mouse that is let go after a drag also clicks on what it has dragged. */
function refuseClick() {
  const refusing = new AbortController()
  const refuse = (event: Event) => event.stopPropagation()
  window.addEventListener('click', refuse, { capture: true, signal: refusing.signal })
  clock.after(0, () => refusing.abort())
}

function measure(drag: Drag, event: Press, elapsed: number) {
  const { clientX, clientY } = pointOf(event)
  const dx = clientX - drag.startX
  const dy = clientY - drag.startY
  drag.speedX = (dx - drag.dx) / Math.max(elapsed, 1)
  drag.speedY = (dy - drag.dy) / Math.max(elapsed, 1)
  Object.assign(drag, { dx, dy })
}
