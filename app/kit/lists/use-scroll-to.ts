import type { VirtualizerHandle } from 'virtua/vue'
import type { ShallowRef } from 'vue'
import { painted } from '../frames.ts'
import { softly } from './soft-scroll.ts'

interface ListParts {
  view: Readonly<ShallowRef<HTMLElement | null>>
  list: Readonly<ShallowRef<VirtualizerHandle | null>>
  /** How much lies above the first row. */
  startMargin: Readonly<ShallowRef<number>>
  /** The reader leaves his place. */
  leave: () => void
}

/** Rows that have just come may be measured so many frames later. */
const patience = 3

/** How much of a list's ends lies under something else. */
function coveredEnds(view: Element) {
  const { scrollPaddingTop, scrollPaddingBottom } = getComputedStyle(view)
  return [scrollPaddingTop, scrollPaddingBottom].map((padding) => parseFloat(padding) || 0) as [number, number]
}

/** Takes the reader to a row. On the way heights turn out to be others, so each step looks again for the goal. */
export function useScrollTo({ view, list, startMargin, leave }: ListParts) {
  let way = new AbortController()

  const topOf = (index: number) => startMargin.value + list.value!.getItemOffset(index)

  /** To the nearer end of what is free to be seen; none when the row lies there already. */
  function distanceIntoView(index: number) {
    const { clientHeight, scrollTop } = view.value!
    const [above, below] = coveredEnds(view.value!)
    const room = clientHeight - above - below
    const height = list.value!.getItemSize(index)
    const top = topOf(index) - scrollTop - above
    return top < 0 || height > room ? top : Math.max(top + height - room, 0)
  }

  /** Of a long way only the last part is seen. */
  function comeNear(index: number) {
    const distance = topOf(index) - view.value!.scrollTop
    const seen = view.value!.clientHeight * 1.5
    if (Math.abs(distance) > seen) view.value!.scrollTop += distance - Math.sign(distance) * seen
  }

  /** Answers whether the list has moved. */
  function step(distance: number) {
    const before = view.value!.scrollTop
    const share = softly() === 'smooth' && Math.abs(distance) > 5 ? 0.2 : 1
    view.value!.scrollTop += distance * share
    return view.value!.scrollTop !== before
  }

  /** Whoever touches the list goes his own way. */
  function setOut() {
    way.abort()
    way = new AbortController()
    const { signal } = way
    for (const type of ['touchstart', 'wheel']) {
      view.value!.addEventListener(type, () => way.abort(), { passive: true, signal })
    }
    return signal
  }

  async function scrollTo(find: () => number, distance: (index: number) => number) {
    if (!list.value || find() < 0) return
    const signal = setOut()
    leave()
    comeNear(find())
    for (let stillFrames = 0; stillFrames < patience; ) {
      await painted()
      if (signal.aborted || !list.value || find() < 0) return
      stillFrames = step(distance(find())) ? 0 : stillFrames + 1
    }
    way.abort()
  }

  return {
    scrollToTop: () => scrollTo(() => 0, () => -view.value!.scrollTop),
    /** Other rows may come and go before it is reached. */
    scrollToRow: (find: () => number) => scrollTo(find, distanceIntoView),
  }
}
