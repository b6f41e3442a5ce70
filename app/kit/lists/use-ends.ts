import { watch, type ShallowRef } from 'vue'
import { painted } from '../frames.ts'
import type { MoreRows } from './more-rows.ts'

interface Ends {
  view: Readonly<ShallowRef<HTMLElement | null>>
  /** How many rows have their place. */
  length: () => number
  earlier?: () => MoreRows | undefined
  later: () => MoreRows | undefined
}

/** Answers with what is to be called whenever the reader moves. */
export function useEnds({ view, length, earlier, later }: Ends) {
  function loadNearEnds() {
    if (!view.value) return
    const { scrollTop, scrollHeight, clientHeight } = view.value
    // A screen ahead, so that the reader seldom waits.
    const reach = clientHeight
    if (scrollTop <= reach) earlier?.()?.approach()
    if (scrollHeight - scrollTop - clientHeight <= reach) later()?.approach()
  }

  /** What has come may not fill the screen yet; an answer without rows waits for the reader. */
  let filled: unknown[] = []
  const isLoading = () => earlier?.()?.state === 'loading' || later()?.state === 'loading'
  watch(
    () => [length(), later(), isLoading()],
    async ([count, source, isBusy]) => {
      if (isBusy || (filled[0] === count && filled[1] === source)) return
      filled = [count, source]
      await painted()
      loadNearEnds()
    },
    { immediate: true },
  )
  return loadNearEnds
}
