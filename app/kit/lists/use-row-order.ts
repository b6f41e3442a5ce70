import { onBeforeUnmount, onMounted, shallowReactive, type ShallowRef } from 'vue'
import { onDrag, type Drag } from '../gesture.ts'

interface Direction {
  /** From left to right. */
  isSideways?: boolean
}

/**
 * Rows of one size are taken by whatever has the class `handle` and laid elsewhere; `move` hears from which place to
 * which. Each row has the class `movable` and the style that `styleOf` gives.
 */
export function useRowOrder(
  list: Readonly<ShallowRef<HTMLElement | null>>,
  move: (from: number, to: number) => void,
  { isSideways = false }: Direction = {},
) {
  const taken = shallowReactive({ from: -1, to: -1, way: 0, size: 0 })
  const rows = () => [...list.value!.querySelectorAll('.movable')]

  function claims({ target }: Drag) {
    const row = target.closest('.handle') && target.closest('.movable')
    if (!row) return false
    const from = rows().indexOf(row)
    Object.assign(taken, { from, to: from, way: 0, size: isSideways ? row.clientWidth : row.clientHeight })
    return true
  }

  function follow({ dx, dy }: Drag) {
    const { from, size } = taken
    taken.way = Math.min(Math.max(isSideways ? dx : dy, -from * size), (rows().length - 1 - from) * size)
    taken.to = from + Math.round(taken.way / size)
  }

  function end() {
    const { from, to } = taken
    Object.assign(taken, { from: -1, to: -1 })
    if (from !== to) move(from, to)
  }

  /** The others make room. */
  function offsetOf(index: number) {
    const { from, to, size } = taken
    if (index === from) return taken.way
    if (index > from && index <= to) return -size
    return index < from && index >= to ? size : 0
  }

  function styleOf(index: number) {
    const isTaken = index === taken.from
    const transition = isTaken ? 'none' : 'translate 0.2s'
    const offset = `${offsetOf(index)}px`
    const translate = isSideways ? offset : `0 ${offset}`
    return taken.from < 0 ? undefined : { translate, transition, zIndex: isTaken ? 1 : 0 }
  }

  let stop = () => {}
  onMounted(() => (stop = onDrag(list.value!, { claims, move: follow, end })))
  onBeforeUnmount(() => stop())
  return { styleOf }
}
