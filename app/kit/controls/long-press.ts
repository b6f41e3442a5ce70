import type { Cancel } from '#app/base/lifetime.ts'
import { clock } from '#app/base/clock.ts'
import { haptics } from '#app/platform/haptics.ts'

const patience = 500
const slop = 8

/** Hears of a press that stays in its place. The click that ends it does nothing more. */
export function onLongPress(element: HTMLElement, pressed: () => void): Cancel {
  let touch: AbortController | undefined
  let start = { x: 0, y: 0 }
  let isPressed = false
  let cancel: Cancel = () => {}

  const press = () => {
    cancel()
    isPressed = true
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
  const swallow = (event: Event) => {
    if (isPressed) event.stopPropagation()
    isPressed = false
  }
  element.addEventListener('pointerdown', begin)
  element.addEventListener('contextmenu', showMenu)
  element.addEventListener('click', swallow, { capture: true })
  return () => {
    end()
    element.removeEventListener('pointerdown', begin)
    element.removeEventListener('contextmenu', showMenu)
    element.removeEventListener('click', swallow, { capture: true })
  }
}
