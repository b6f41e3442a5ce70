import type { Cancel } from '#app/base/lifetime.ts'
import { clock } from '#app/base/clock.ts'
import { haptics } from '#app/platform/haptics.ts'

const patience = 500
const slop = 8

/** Hears of a press that stays in its place. The click that ends it does nothing more. */
export function onLongPress(element: HTMLElement, pressed: () => void): Cancel {
  const listening = new AbortController()
  const { signal } = listening
  let start = { x: 0, y: 0 }
  let isPressed = false
  let cancel: Cancel = () => {}

  const press = () => {
    cancel()
    isPressed = true
    haptics.light()
    pressed()
  }
  const begin = ({ clientX: x, clientY: y, isPrimary }: PointerEvent) => {
    start = { x, y }
    isPressed = false
    cancel()
    if (isPrimary) cancel = clock.after(patience, press)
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
  element.addEventListener('pointerdown', begin, { signal })
  element.addEventListener('pointermove', move, { signal })
  for (const type of ['pointerup', 'pointercancel']) element.addEventListener(type, () => cancel(), { signal })
  element.addEventListener('contextmenu', showMenu, { signal })
  element.addEventListener('click', swallow, { signal, capture: true })
  return () => {
    cancel()
    listening.abort()
  }
}
