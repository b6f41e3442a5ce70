import type { VirtualizerHandle } from 'virtua/vue'
import { nextTick, shallowRef, watch, type ShallowRef } from 'vue'
import { painted } from '../frames.ts'
import type { RowKey } from './row-keys.ts'
import type { Place } from './scroll-controller.ts'

interface ListParts<Row> {
  view: Readonly<ShallowRef<HTMLElement | null>>
  list: Readonly<ShallowRef<VirtualizerHandle | null>>
  /** How much lies above the first row. */
  startMargin: Readonly<ShallowRef<number>>
  rows: () => readonly Row[]
  keyOf: (row: Row) => RowKey
  /** Rows that come before the first one are older ones, and never to be shown at once. */
  isOpenAtStart: boolean
  isChat: boolean
}

/** Keeps what the reader sees where it is, while rows come, go, grow and are measured. */
export function usePlace<Row>({ view, list, startMargin, rows, keyOf, isOpenAtStart, isChat }: ListParts<Row>) {
  const shown = shallowRef<readonly Row[]>([...rows()])
  const hasStartMoved = shallowRef(false)
  let isAtEnd = isChat
  let lastTop = 0
  let lastBottom = 0
  let held: Place | undefined
  let isLeaving = false

  const topOf = (index: number) => startMargin.value + list.value!.getItemOffset(index)

  /** The first row in view that is also among the given ones. */
  function placeAmong(next: readonly Row[], scrollTop: number): Place | undefined {
    if (!list.value) return undefined
    const staying = new Set(next.map(keyOf))
    const first = list.value.findItemIndex(scrollTop)
    const index = shown.value.findIndex((row, index) => index >= first && staying.has(keyOf(row)))
    return index < 0 ? undefined : { key: keyOf(shown.value[index]!), distance: topOf(index) - scrollTop }
  }

  function keep() {
    const index = held ? shown.value.findIndex((row) => keyOf(row) === held!.key) : -1
    if (!view.value || !list.value) return
    if (isAtEnd) view.value.scrollTop = view.value.scrollHeight
    else if (index >= 0) view.value.scrollTop = topOf(index) - held!.distance
  }

  async function hold(place: Place | undefined) {
    held = place
    await nextTick()
    keep()
    await painted()
    if (held === place) held = undefined
  }

  /**
   * The reader is taken elsewhere, so rows that come now needn't leave him where he is. If they did, the list would keep
   * its distance from the end until it rests, and the row that he is taken to leave upwards as it grows.
   */
  async function leave() {
    held = undefined
    isLeaving = true
    await painted()
    isLeaving = false
  }

  /** Rows have come or gone before the first one that stays. */
  function startMoves(next: readonly Row[], last: readonly Row[]) {
    const added = next.length - last.length
    const [longer, shorter] = added > 0 ? [next, last] : [last, next]
    const first = longer[Math.abs(added)]
    return added !== 0 && shorter.length > 0 && keyOf(first!) === keyOf(shorter[0]!)
  }

  watch(
    () => [...rows()],
    (next, last) => {
      const { scrollTop: top = 0, scrollHeight = 0, clientHeight = 0 } = view.value ?? {}
      // Rows that all have room stay in sight wherever others come.
      const isReading = !isLeaving && scrollHeight > clientHeight && (isOpenAtStart || top > startMargin.value)
      hasStartMoved.value = isReading && startMoves(next, last)
      const place = isReading && !hasStartMoved.value ? placeAmong(next, top) : undefined
      shown.value = next
      void hold(place)
    },
  )

  return {
    shown,
    hasStartMoved,
    /**
     * Asked when the list leaves: the page would be laid out once more, were it asked where it stands. Who is at its top
     * sees there what is new by the time he comes back.
     */
    placeNow: () => (lastTop > 0 || isOpenAtStart || isChat ? placeAmong(shown.value, lastTop) : undefined),
    leave,
    stayAtEnd() {
      held = undefined
      isAtEnd = true
      keep()
    },
    /** Something has another height than before. */
    measured: () => void nextTick(keep),
    scrolled() {
      const { scrollTop, scrollHeight, clientHeight } = view.value!
      const bottom = scrollTop + clientHeight
      // A keypad that goes moves the upper edge alone.
      isAtEnd = isChat && (scrollHeight - bottom < 2 || (isAtEnd && bottom >= lastBottom))
      lastTop = scrollTop
      lastBottom = bottom
    },
  }
}
