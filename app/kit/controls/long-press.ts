import type { Cancel } from '#app/base/lifetime.ts'
import { clock } from '#app/base/clock.ts'
import { haptics } from '#app/platform/haptics.ts'

const patience = 500
const slop = 8

/** What opens under the finger isn't meant by the click that ends a long press. */
function swallowClick() {
  const touch = new AbortController()
  const options = { capture: true, signal: touch.signal }
  const swallow = (event: MouseEvent) => {
    // Keys click, too.
    if (!event.detail) return
    event.stopPropagation()
    event.preventDefault()
    touch.abort()
  }
  addEventListener('click', swallow, options)
  addEventListener('pointerdown', () => touch.abort(), options)
}

/** Hears of a press that stays in its place. The click that ends it does nothing more. */
export function onLongPress(element: HTMLElement, pressed: () => void): Cancel {
  let touch: AbortController | undefined
  let start = { x: 0, y: 0 }
  let isPressed = false
  let cancel: Cancel = () => {}

  const press = () => {
    cancel()
    isPressed = true
    swallowClick()
    haptics.light()
    pressed()
  }
  const end = () => {
    cancel()
    touch?.abort()
  }
  /** Only while a finger is down does anybody follow it: a page has many cards. */
  const begin = ({ clientX: x, clientY: y, isPrimary }: PointerEvent) => {
    end()
    start = { x, y }
    isPressed = false
    if (!isPrimary) return
    cancel = clock.after(patience, press)
    touch = new AbortController()
    const { signal } = touch
    element.addEventListener('pointermove', move, { signal })
    for (const type of ['pointerup', 'pointercancel']) element.addEventListener(type, end, { signal })
  }
  const move = ({ clientX, clientY }: PointerEvent) => {
    if (Math.hypot(clientX - start.x, clientY - start.y) > slop) cancel()
  }
  const showMenu = (event: Event) => {
    event.preventDefault()
    if (!isPressed) press()
  }
  element.addEventListener('pointerdown', begin)
  element.addEventListener('contextmenu', showMenu)
  return () => {
    end()
    element.removeEventListener('pointerdown', begin)
    element.removeEventListener('contextmenu', showMenu)
  }
}
