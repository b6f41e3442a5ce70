import { onBeforeUnmount, onMounted, shallowReactive, type ShallowRef } from 'vue'
import { onDrag, type Drag } from '../gesture.ts'

/**
 * Rows of one height are taken by whatever has the class `handle` and laid elsewhere; `move` hears from which place to
 * which. Each row has the class `movable` and the style that `styleOf` gives.
 */
export function useRowOrder(list: Readonly<ShallowRef<HTMLElement | null>>, move: (from: number, to: number) => void) {
  const taken = shallowReactive({ from: -1, to: -1, dy: 0, height: 0 })
  const rows = () => [...list.value!.querySelectorAll('.movable')]

  function claims({ target }: Drag) {
    const row = target.closest('.handle') && target.closest('.movable')
    if (!row) return false
    const from = rows().indexOf(row)
    Object.assign(taken, { from, to: from, dy: 0, height: row.clientHeight })
    return true
  }

  function follow({ dy }: Drag) {
    const { from, height } = taken
    taken.dy = Math.min(Math.max(dy, -from * height), (rows().length - 1 - from) * height)
    taken.to = from + Math.round(taken.dy / height)
  }

  function end() {
    const { from, to } = taken
    Object.assign(taken, { from: -1, to: -1 })
    if (from !== to) move(from, to)
  }

  /** The others make room. */
  function offsetOf(index: number) {
    const { from, to, height } = taken
    if (index === from) return taken.dy
    if (index > from && index <= to) return -height
    return index < from && index >= to ? height : 0
  }

  function styleOf(index: number) {
    const isTaken = index === taken.from
    const transition = isTaken ? 'none' : 'translate 0.2s'
    return taken.from < 0 ? undefined : { translate: `0 ${offsetOf(index)}px`, transition, zIndex: isTaken ? 1 : 0 }
  }

  let stop = () => {}
  onMounted(() => (stop = onDrag(list.value!, { claims, move: follow, end })))
  onBeforeUnmount(() => stop())
  return { styleOf }
}
