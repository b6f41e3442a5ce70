import { onBeforeUnmount, onMounted, ref, shallowReactive, type ShallowRef } from 'vue'
import { clamp } from '#app/base/numbers.ts'
import { onLongPress } from '../controls/long-press.ts'
import { onDrag, type Drag } from '../gesture.ts'

interface Place {
  left: number
  top: number
}

const within = (value: number, places: readonly number[]) => clamp(value, Math.min(...places), Math.max(...places))

/**
 * Rows or tiles of one size are taken by whatever has the class `handle` and laid elsewhere; `move` hears from which place
 * to which. Each has the class `movable` and the style that `styleOf` gives.
 */
export function useOrder(list: Readonly<ShallowRef<HTMLElement | null>>, move: (from: number, to: number) => void) {
  const taken = shallowReactive({ from: -1, to: -1, x: 0, y: 0 })
  let places: Place[] = []

  function claims({ target }: Drag) {
    const tile = target.closest('.handle') && target.closest('.movable')
    if (!tile) return false
    const tiles = [...list.value!.querySelectorAll('.movable')]
    places = tiles.map((one) => one.getBoundingClientRect())
    const from = tiles.indexOf(tile)
    Object.assign(taken, { from, to: from, x: 0, y: 0 })
    return true
  }

  function follow({ dx, dy }: Drag) {
    const start = places[taken.from]!
    const left = within(start.left + dx, places.map((place) => place.left))
    const top = within(start.top + dy, places.map((place) => place.top))
    const distances = places.map((place) => Math.hypot(place.left - left, place.top - top))
    Object.assign(taken, { x: left - start.left, y: top - start.top, to: distances.indexOf(Math.min(...distances)) })
  }

  function end() {
    const { from, to } = taken
    Object.assign(taken, { from: -1, to: -1 })
    if (from !== to) move(from, to)
  }

  /** The others make room. */
  function offsetOf(index: number) {
    const { from, to, x, y } = taken
    if (index === from) return { x, y }
    const isPassed = Math.min(from, to) <= index && index <= Math.max(from, to)
    const [here, there] = [places[index]!, places[isPassed ? index + Math.sign(from - to) : index]!]
    return { x: there.left - here.left, y: there.top - here.top }
  }

  function styleOf(index: number) {
    if (taken.from < 0 || !places[index]) return undefined
    const isTaken = index === taken.from
    const { x, y } = offsetOf(index)
    return { translate: `${x}px ${y}px`, transition: isTaken ? 'none' : 'translate 0.2s', zIndex: isTaken ? 1 : 0 }
  }

  let stop = () => {}
  onMounted(() => (stop = onDrag(list.value!, { claims, move: follow, end })))
  onBeforeUnmount(() => stop())
  return { styleOf }
}

/** The same for tiles over which the finger also scrolls: `isHeld` says that they are handles, once one was pressed for a moment. */
export function useHeldOrder(list: Readonly<ShallowRef<HTMLElement | null>>, move: (from: number, to: number) => void) {
  const isHeld = ref(false)
  const touches = new AbortController()
  let stop = () => {}
  onMounted(() => {
    list.value!.addEventListener('pointerdown', () => (isHeld.value = false), { capture: true, signal: touches.signal })
    stop = onLongPress(list.value!, () => (isHeld.value = true))
  })
  onBeforeUnmount(() => {
    touches.abort()
    stop()
  })
  return { ...useOrder(list, move), isHeld }
}
